/*
 * Defines the cards around parasites in a Duel played for score: one that sends them, one family
 * that strengthens them and one that wards them off. The swarm acts through a port when it is
 * played. The boosts hand `cardVariants` no effect, so they matter by being active when a swarm
 * leaves. The guards do both: they clear the board when they take effect and stay active against
 * the next swarm. In both families the shared fields come first and the list gives what differs by
 * strength, where `duration` counts levels and `versusDurationSeconds` counts seconds.
 */
import type { CardTablePorts } from '../card-table-ports';
import type { CardDefinition } from '../types';
import { cardVariants, STORED } from './card-variants';

export const parasiteSwarm = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_parasite_swarm',
  label: { en: 'Parasite Swarm', es: 'Enjambre de parásitos', 'zh-CN': '寄生虫群' },
  desc: {
    en: 'Sends a random number of parasites that periodically steal points from the opponent.',
    es: 'Envía una cantidad aleatoria de parásitos que van robando puntos al rival.',
    'zh-CN': '放出数量随机的寄生虫，不断偷取对手的分数。',
  },
  rarity: 'comun',
  probability: 20,
  asset: 'assets/cards/card_vs_parasite_swarm.jpg',
  modes: ports.CARD_MODE_PRESETS.DUEL,
  requiresDuelMission: 'score',
  ...STORED,
  attackKind: 'parasite_swarm',
  attackTitle: 'PARASITE SWARM',
  // How many parasites go out isn't passed along, nor is any boost. A boost therefore has to be
  // active before this call to count for the swarm.
  effect: () => ports._sendVersusParasiteSwarmCard(),
});

/** A swarm asks for these when it leaves. */
export const parasiteBoosts = (ports: CardTablePorts): CardDefinition[] =>
  cardVariants(
    {
      label: { en: 'Parasite Boost', es: 'Parásitos potenciados', 'zh-CN': '寄生虫强化' },
      desc: {
        en: 'Your parasites steal twice as much for {duration}. Does not stack.',
        es: 'Tus parásitos roban el doble durante {duration}. No se acumula.',
        'zh-CN': '{duration}内你的寄生虫偷取双倍分数。不可叠加。',
      },
      asset: 'assets/cards/card_vs_parasite_boost.jpg',
      modes: ports.CARD_MODE_PRESETS.DUEL,
      requiresDuelMission: 'score',
    },
    [
      { id: 'vs_parasite_boost_1', rarity: 'comun', probability: 20, duration: 1, versusDurationSeconds: 30 },
      { id: 'vs_parasite_boost_3', rarity: 'rara', probability: 10, duration: 3, versusDurationSeconds: 60 },
      { id: 'vs_parasite_boost_5', rarity: 'epica', probability: 5, duration: 5, versusDurationSeconds: 90 },
      {
        id: 'vs_parasite_boost_perm',
        rarity: 'legendaria',
        probability: 1,
        duration: 0,
        desc: {
          en: 'Your parasites permanently steal twice as much. Does not stack.',
          es: 'Tus parásitos roban el doble durante toda la partida. No se acumula.',
          'zh-CN': '你的寄生虫永久偷取双倍分数。不可叠加。',
        },
      },
    ],
  );

/** Frees the board at once, and is spent on the next swarm that comes. */
export const parasiteGuards = (ports: CardTablePorts): CardDefinition[] =>
  cardVariants(
    {
      label: { en: 'Parasite Guard', es: 'Antiparásitos', 'zh-CN': '寄生虫防护' },
      desc: {
        en: 'Clears attached parasites and blocks the next swarm for {duration}.',
        es: 'Elimina los parásitos que tengas y bloquea el próximo enjambre durante {duration}.',
        'zh-CN': '清除附着的寄生虫，并在{duration}内挡下下一群。',
      },
      infernoDesc: {
        en: 'Clears attached parasites and blocks Ziraroz’s next swarm for {duration}.',
        es: 'Elimina los parásitos que tengas y bloquea el próximo enjambre de Ziraroz durante {duration}.',
        'zh-CN': '清除附着的寄生虫，并在{duration}内挡下齐拉罗兹的下一群。',
      },
      asset: 'assets/cards/card_vs_parasite_guard.jpg',
      modes: ports.CARD_MODE_PRESETS.DUEL,
      supportsSurvival: true,
      requiresDuelMission: 'score',
      // Covers only the clearing, and tells the port by 'guard' why the parasites go. It has no
      // `removeEffect` beside it, since parasites once cleared aren't brought back when the guard
      // ends. All three strengths share this call, so they clear alike and differ in how long they
      // last: 30, 60 or 90 seconds in versus play.
      effect: () => ports._releaseAllVersusParasites('guard'),
    },
    [
      { id: 'vs_parasite_guard', rarity: 'comun', probability: 20, duration: 1, versusDurationSeconds: 30 },
      { id: 'vs_parasite_guard_2', rarity: 'rara', probability: 10, duration: 2, versusDurationSeconds: 60 },
      { id: 'vs_parasite_guard_3', rarity: 'epica', probability: 5, duration: 3, versusDurationSeconds: 90 },
    ],
  );
