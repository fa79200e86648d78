import { LM_A, LM_B, sparkles } from './leitmotif';
import { melody } from './melody';
import { type Compose, inHalves, lm, PROG_A, PROG_B, padProg } from './score';

/** A cuckoo calls twice and the wood answers, in counterpoint to the first half of the leitmotif. */
const FOREST_MEL = melody(`
  A4:1@55    F#5:1@63   D5:2@58 |
  B4:1@53    F#5:1@61   D5:2@56 |
  G5:1@65    D5:1@57    B4:1@53   G4:1@49 |
  E5:2@62    A4:2@54
`);

export const composeForest: Compose = (score, t0) => {
  const { marimba, kalimba, glock, flute, celesta } = score;
  inHalves(score, t0, (at, second) => {
    lm(score, marimba, FOREST_MEL, at(0));
    lm(score, kalimba, LM_A, at(0), 0.43);
    padProg(score, PROG_A, at(4), 0.27);
    sparkles(score, glock, at(4));
    if (second) lm(score, flute, LM_B, at(8), 0.53);
    else lm(score, kalimba, LM_B, at(8), 0.43);
    padProg(score, PROG_B, at(12), 0.25);
    sparkles(score, celesta, at(12));
  });
};
