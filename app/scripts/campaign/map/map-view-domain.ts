/*
 * Builds the visible side of the map and wires its pieces together. The order follows their needs:
 * the level sketch supplies markup to the practice popover, and the renderer takes the
 * presentation, the popover and the scenery. Callers get the finished pieces and call renderMap to
 * draw.
 */
import {
  createLevelSketchView,
  type LevelSketchView,
  type LevelSketchViewDeps,
} from '../../game/stage/level-sketch-view';
import type { CampaignMapWorld } from '../campaign-map-worlds';
import type { CampaignSessionState } from '../campaign-session-state';
import {
  type CampaignMapPresentation,
  type CampaignMapPresentationDeps,
  createCampaignMapPresentation,
} from './map-presentation';
import { type CampaignMapRendererDeps, createCampaignMapRenderer } from './map-renderer';
import { createMapScenery } from './map-scenery';
import {
  type CampaignPracticePopoverMarkup,
  type CampaignPracticePopoverMarkupDeps,
  createCampaignPracticePopoverMarkup,
} from './practice/practice-popover-markup';
import type { RenderCampaignMap } from './types';

export interface CampaignMapViewDomainDeps {
  presentation: CampaignMapPresentationDeps & { session: CampaignSessionState };
  sketch: LevelSketchViewDeps;
  /**
   * The sketch markup is left out because the factory fills it in from its own sketch view.
   */
  popover: Omit<CampaignPracticePopoverMarkupDeps<CampaignMapWorld>, 'levelSketchMarkup'>;
  /**
   * The omitted entries are made or passed on below, so that renderer and callers share the same
   * presentation and popover.
   */
  renderer: Omit<CampaignMapRendererDeps, 'session' | 'presentation' | 'popover' | 'scenery'>;
}

/** All that the player sees of the map. Lives as long as the game; the screen itself comes and goes. */
export interface CampaignMapViewDomain {
  readonly presentation: CampaignMapPresentation;
  readonly sketch: LevelSketchView;
  readonly popover: CampaignPracticePopoverMarkup<CampaignMapWorld>;
  readonly renderMap: RenderCampaignMap;
}

export function createCampaignMapViewDomain(deps: CampaignMapViewDomainDeps): CampaignMapViewDomain {
  const presentation = createCampaignMapPresentation(deps.presentation);
  const sketch = createLevelSketchView(deps.sketch);
  const popover = createCampaignPracticePopoverMarkup({ ...deps.popover, levelSketchMarkup: sketch.markup });
  // The scenery is built from the same renderer dependencies and stays reachable through the
  // renderer alone.
  const renderMap = createCampaignMapRenderer({
    ...deps.renderer,
    session: deps.presentation.session,
    presentation,
    popover,
    scenery: createMapScenery(deps.renderer),
  });
  // The freeze is shallow: it fixes which pieces belong together, not their inner state.
  return Object.freeze({ presentation, sketch, popover, renderMap });
}
