/*
 * Emits the hand-written routines one after another and returns their labels and arities, so that
 * compiled code can call them like its own functions. A common wrapper sets up bp and removes the
 * arguments, and each body gets just the bp offsets it needs. The row routines are nested from two
 * helpers: one points ds:si at the source, the other steps es:di down the screen.
 */
import type { Assembler } from './assembler.ts';
import type { Routine } from './names.ts';

const SCREEN_WIDTH = 320;

/** Arguments are pushed from left to right, four bytes each, above the return address and the saved bp. */
export const argumentOffset = (index: number, arity: number) => 4 * (arity - index);

/** A routine's parameters are the offsets of its arguments from bp. */
type Body = (...offsets: number[]) => void;

/** The functions of `machine.ts` that are written by hand, by name. */
export function emitMachineRoutines({ emit, emitAll, jump, place }: Assembler): Map<string, Routine> {
  function eachRow(segment: number, offset: number, height: number, row: () => void): void {
    emit('mov es,[bp+#]', segment);
    emit('mov di,[bp+#]', offset);
    emit('mov dx,[bp+#]', height);
    const next = place();
    // A row moves di by its width, so its start is kept to add exactly one screen line. The row
    // must also leave dx alone, which counts the rows.
    emit('push di');
    row();
    emit('pop di');
    emit('add di,#', SCREEN_WIDTH);
    emit('dec dx');
    jump('jne', next);
  }

  function readingFrom(segment: number, offset: number, rows: () => void): void {
    // While ds points at the source, the program's own data is out of reach. Arguments can still
    // be read, as addresses from bp use the stack segment.
    emit('push ds');
    emit('mov ds,[bp+#]', segment);
    emit('mov si,[bp+#]', offset);
    rows();
    emit('pop ds');
  }

  const bodies: Record<string, Body> = {
    peek(segment, offset) {
      emit('mov es,[bp+#]', segment);
      emit('mov bx,[bp+#]', offset);
      emit('movzx eax,byte es:[bx]');
    },
    readPort(port) {
      emit('mov dx,[bp+#]', port);
      emitAll('xor eax,eax', 'in al,dx');
    },
    writePort(port, value) {
      emit('mov dx,[bp+#]', port);
      emit('mov al,[bp+#]', value);
      emit('out dx,al');
    },
    dataSegment: () => emitAll('xor eax,eax', 'mov ax,ds'),
    addressOf: (what) => emit('mov eax,[bp+#]', what),
    fillRows(segment, offset, width, height, colour) {
      emit('mov al,[bp+#]', colour);
      eachRow(segment, offset, height, () => {
        emit('mov cx,[bp+#]', width);
        emit('rep stosb');
      });
    },
    copyRows: (toSegment, to, fromSegment, from, width, height, stride) =>
      readingFrom(fromSegment, from, () =>
        eachRow(toSegment, to, height, () => {
          emit('push si');
          emit('mov cx,[bp+#]', width);
          // Copies four bytes at a time, then the remainder: a width of 10 makes 2 doublewords and
          // 2 single bytes.
          emitAll('shr cx,2', 'rep movsd');
          emit('mov cx,[bp+#]', width);
          emitAll('and cx,3', 'rep movsb', 'pop si');
          emit('add si,[bp+#]', stride);
        }),
      ),
    tintRows: (toSegment, to, fromSegment, from, width, height, tint) =>
      readingFrom(fromSegment, from, () => {
        // The tint can stay in ah for all rows, since lodsb replaces only al.
        emit('mov ah,[bp+#]', tint);
        eachRow(toSegment, to, height, () => {
          emit('mov cx,[bp+#]', width);
          const [pixel, clear] = [place(), {}];
          emitAll('lodsb', 'test al,al');
          jump('je', clear);
          emitAll('add al,ah', 'mov es:[di],al');
          place(clear);
          emitAll('inc di', 'dec cx');
          jump('jne', pixel);
        });
      }),
  };

  const routines = new Map<string, Routine>();
  for (const [name, body] of Object.entries(bodies)) {
    // The arity is the number of parameters the body declares, so even an unused one counts, and
    // none may have a default value.
    const arity = body.length;
    routines.set(name, { kind: 'function', label: place(), arity });
    emit('enter #', 0);
    body(...Array.from({ length: arity }, (_, index) => argumentOffset(index, arity)));
    emit('leave');
    emit('ret #', 4 * arity);
  }
  return routines;
}
