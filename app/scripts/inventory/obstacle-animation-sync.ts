/** Previews of obstacles that move, by class, with the style sheet's name of their cycle. */
const CYCLES = [
  ['inventory-cursed-statue-awakened', 'inventoryCursedStatueCycle'],
  ['inventory-steampunk-gear-preview', 'inventorySteampunkGearCycle'],
] as const;

/** Lets all copies of a preview under `root` move in step, whenever each of them was made. */
export function syncInventoryObstacleAnimations(
  root: ParentNode | null | undefined,
  page: Pick<Document, 'timeline'>,
): void {
  // A headless game's document has no timeline.
  if (!root?.querySelectorAll || typeof page.timeline?.currentTime !== 'number') return;
  for (const [className, cycle] of CYCLES) {
    for (const preview of root.querySelectorAll(`.${className}`)) {
      for (const animation of preview.getAnimations()) {
        if ((animation as CSSAnimation).animationName === cycle) animation.startTime = 0;
      }
    }
  }
}
