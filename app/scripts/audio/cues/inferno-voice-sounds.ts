import type { CueAudioPorts } from '../audio-context';
import { createRecordings, playRecording, type RecordingsDeps } from './recordings';

/** The boss's recorded lines. They always complete, heard or not. */
export interface InfernoVoiceSounds {
  playInfernoHealLaugh(): Promise<void>;
  playInfernoHurt(): Promise<void>;
  playInfernoNo(): Promise<void>;
}

const VOICE_FOLDER = 'assets/levels/campaign/inferno/demon/';

export function createInfernoVoiceSounds(deps: CueAudioPorts & RecordingsDeps): InfernoVoiceSounds {
  const infernoVoiceBuffers = createRecordings(deps);

  async function playInfernoVoice(file: string): Promise<void> {
    const address = VOICE_FOLDER + file;
    try {
      const context = deps.openAudioContext();
      const bus = deps.getFxGain();
      if (!context || !bus) return;
      playRecording(context, await infernoVoiceBuffers.load(address, file, () => context), bus);
    } catch {
      // The fight goes on without the line; the next play asks for the file again.
      infernoVoiceBuffers.forget(address);
    }
  }

  return {
    playInfernoHealLaugh: () => playInfernoVoice('demon_laugh.mp3'),
    playInfernoHurt: () => playInfernoVoice('demon_hurt.mp3'),
    playInfernoNo: () => playInfernoVoice('demon_no.mp3'),
  };
}
