const FLYING = [
  'versus-stolen-card-showcase',
  'versus-mission-steal-value',
  'versus-mission-steal-orb',
  'versus-parasite-mission-value',
];
const MARKS = ['versus-mission-progress-stolen', 'versus-mission-progress-gained'];

/** Takes off the page whatever thefts and drains were still showing when their match ended. */
export function clearVersusTransferArtifacts(document: Document): void {
  for (const name of FLYING) for (const element of document.querySelectorAll(`.${name}`)) element.remove();
  for (const name of MARKS)
    for (const element of document.querySelectorAll(`.${name}`)) element.classList.remove(name);
}
