/** Reads QVRECS.DAT and QVFIN.DAT. Each is a run of slots in two versions; the newer adds cause and clock. */
import {
  FINISH_CHECK_MASK,
  FINISH_V2_BYTES,
  FINISH_V2_MAGIC,
  FINISH_V3_BYTES,
  FINISH_V3_MAGIC,
  RECORD_CHECK_MASK,
  RECORD_V1_BYTES,
  RECORD_V1_MAGIC,
  RECORD_V2_BYTES,
  RECORD_V2_MAGIC,
} from '../../rules/classic/dos-formats';
import { classicElapsedSeconds } from '../classic-duration';
import {
  CLASSIC_CAUSES,
  type ClassicFinish,
  type ClassicRecord,
  isClassicFinish,
  isClassicRecord,
} from '../classic-record';
import { hasCheckWord, textOf, viewOf } from './dos-bytes';

interface SlotFormat {
  older: { magic: number; size: number };
  newer: { magic: number; size: number };
  mask: number;
}

const RECORDS: SlotFormat = {
  older: { magic: RECORD_V1_MAGIC, size: RECORD_V1_BYTES },
  newer: { magic: RECORD_V2_MAGIC, size: RECORD_V2_BYTES },
  mask: RECORD_CHECK_MASK,
};
const FINISHES: SlotFormat = {
  older: { magic: FINISH_V2_MAGIC, size: FINISH_V2_BYTES },
  newer: { magic: FINISH_V3_MAGIC, size: FINISH_V3_BYTES },
  mask: FINISH_CHECK_MASK,
};

/** What is damaged is passed over; a last slot that is still being written is left for the next read. */
function soundSlots(bytes: Uint8Array, { older, newer, mask }: SlotFormat): Uint8Array[] {
  const slots: Uint8Array[] = [];
  // Runs while an older slot would still fit. An unknown magic is stepped over by the older size
  // too.
  for (let at = 0; at + older.size <= bytes.length; ) {
    const magic = viewOf(bytes).getUint32(at, true);
    const version = magic === newer.magic ? newer : older;
    const slot = bytes.subarray(at, at + version.size);
    // Moved on before the test, so `at` is now the slot's end. If a newer slot had 30 bytes and
    // only 25 were left, `at` would lie 5 past the end and the slot would be dropped.
    at += version.size;
    if (at <= bytes.length && magic === version.magic && hasCheckWord(slot, mask)) slots.push(slot);
  }
  return slots;
}

function readResult(slot: Uint8Array, scoreAt: number, { older }: SlotFormat): ClassicFinish {
  const view = viewOf(slot);
  // The newer version goes on where the older has its check word.
  const added = older.size - 2;
  // World and level follow the score at fixed distances. An older slot gets no cause or duration
  // keys at all. In a newer one the cause byte is an index: 2 gives skull, and a number beyond the
  // list gives unknown.
  return {
    sequence: view.getUint16(4, true),
    score: view.getUint32(scoreAt, true),
    world: view.getUint16(scoreAt + 4, true),
    level: view.getUint16(scoreAt + 6, true),
    ...(slot.length > older.size && {
      cause: CLASSIC_CAUSES[slot[added]] ?? 'unknown',
      durationSeconds: classicElapsedSeconds(
        view.getUint32(added + 2, true),
        view.getUint32(added + 6, true),
      ),
    }),
  };
}

/**
 * The score starts at 8 because the player's word stands at 6. Initials end at the first zero byte
 * and are trimmed; slots with a good check word but values out of range fall to the filter.
 */
export const readClassicRecords = (bytes: Uint8Array): ClassicRecord[] =>
  soundSlots(bytes, RECORDS)
    .map((slot) => ({
      ...readResult(slot, 8, RECORDS),
      player: viewOf(slot).getUint16(6, true),
      initials: textOf(slot.subarray(16, 28)).split('\0')[0].trim(),
    }))
    .filter(isClassicRecord);

/**
 * Without a player's word the score starts at 6, right behind the sequence. A score of 0 passes
 * here, unlike in a record.
 */
export const readClassicFinishes = (bytes: Uint8Array): ClassicFinish[] =>
  soundSlots(bytes, FINISHES)
    .map((slot) => readResult(slot, 6, FINISHES))
    .filter(isClassicFinish);
