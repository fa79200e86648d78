/** The player's favourite worlds or campaigns. The list lives in the profile; the backend has the last word. */
import type { BackendRequestOptions } from '../../auth/authenticated-backend-client';
import type { CommunityRuntimePorts } from '../visit-ports';
import { createFavoriteButtons, type FavoriteButtonsDeps } from './favorite-buttons';

const WORLDS = { field: 'favoriteWorldIds', idAttribute: 'data-world-id', path: '/user/favorites' };
const CAMPAIGNS = {
  field: 'favoriteCampaignIds',
  idAttribute: 'data-campaign-id',
  path: '/user/favorite-campaigns',
};
const LIMIT_REFUSAL = 'Favorite limit reached';

export interface CommunityFavoritesDeps
  extends FavoriteButtonsDeps,
    Pick<
      CommunityRuntimePorts,
      | 'console'
      | 'getProfileState'
      | 'saveProfileState'
      | 'reloadProfile'
      | 'fetchUser'
      | 'editorApi'
      | 'playConfirm'
      | 'user'
    > {
  arrangeCards(): void;
  campaigns?: boolean;
}

export interface CommunityFavorites {
  order(): string[];
  toggle(button: HTMLElement | null | undefined): Promise<void>;
  /** Of worlds only. Favourites that stand in neither list are kept. Never fails. */
  queueOrderSave(visibleIds: readonly string[], previousIds: readonly string[]): Promise<void>;
  /** Shows a message for a while, in the line that also tells of a full list. */
  showNotice(message: string): void;
  /** After a change of player or profile. */
  refresh(): void;
  /** Ends what the view shows. Toggles and order saves go on. */
  release(): void;
  resources(): { pendingToggles: number; noticeTimer: boolean };
}

const cleanIds = (ids: unknown): string[] =>
  Array.isArray(ids) ? [...new Set(ids.map((id) => String(id ?? '').trim()))].filter(Boolean) : [];

export function createCommunityFavorites(deps: CommunityFavoritesDeps): CommunityFavorites {
  const { field, idAttribute, path } = deps.campaigns ? CAMPAIGNS : WORLDS;
  const buttons = createFavoriteButtons(deps, idAttribute);
  /** The buttons whose toggles the view still waits for. */
  const toggles = new Set<HTMLElement>();
  let saves = Promise.resolve();
  /** Rises with every local change, so that an older answer isn't written over it. */
  let revision = 0;
  let viewGeneration = 0;

  const order = (): string[] => cleanIds(deps.getProfileState()[field]);
  const reloadProfile = () => deps.reloadProfile().catch(() => {});

  /** False when no profile is held: a record of nothing but favourites would pass for the player's profile. */
  function setLocalOrder(ids: readonly unknown[]): boolean {
    const profile = deps.getProfileState();
    if (Object.keys(profile).length === 0) return false;
    deps.saveProfileState(Object.assign(profile, { [field]: cleanIds(ids) }));
    return true;
  }

  /** Gives the backend's list, where the answer has one. */
  async function send(
    name: string,
    options: BackendRequestOptions,
    failure: string,
  ): Promise<unknown[] | null> {
    const response = await deps.fetchUser(`${deps.editorApi()}${path}/${name}`, {
      ...options,
      authInteractive: true,
    });
    const answer = (await response.json().catch(() => null)) ?? {};
    if (!response.ok || answer.ok !== true) throw new Error(answer.error || failure);
    return Array.isArray(answer[field]) ? answer[field] : null;
  }

  function changedOrder(id: string, adds: boolean): string[] {
    const others = order().filter((other) => other !== id);
    return adds ? [id, ...others] : others;
  }

  async function toggle(button: HTMLElement | null | undefined): Promise<void> {
    const id = button && buttons.idOf(button);
    if (!button || !id || button.classList.contains('is-pending')) return;
    const adds = !button.classList.contains('is-favorite');
    const asked = revision;
    const askedBy = deps.user()?.sub;
    const view = viewGeneration;
    const isDropped = () => view !== viewGeneration || !button.isConnected;
    // A guest signs in on the way.
    const isOthers = () => askedBy !== undefined && askedBy !== deps.user()?.sub;
    toggles.add(button);
    buttons.setPending(button, true);
    try {
      const options = { method: adds ? 'PUT' : 'DELETE', sendWhile: () => !isOthers() };
      const answered = await send(encodeURIComponent(id), options, 'favorite-update-failed');
      if (isOthers()) return;
      // It counts after the player has left, too: the next order that is saved replaces the backend's list.
      const isLatest = asked === revision && view === viewGeneration;
      const ids = answered && isLatest ? answered : changedOrder(id, adds);
      revision += 1;
      if (!setLocalOrder(ids)) await reloadProfile();
      buttons.syncButtons(id, adds);
      if (view !== viewGeneration) return;
      deps.arrangeCards();
      if (!button.isConnected) return;
      if (adds) buttons.animateAdded(id);
      deps.playConfirm();
    } catch (error) {
      if (isDropped() || isOthers()) return;
      deps.console.warn(deps.t('community.favoriteError'), error);
      buttons.syncButtons(id, !adds);
      if (String(error).includes(LIMIT_REFUSAL)) buttons.showLimit();
      else buttons.showError(button);
    } finally {
      if (view === viewGeneration) toggles.delete(button);
      if (!isDropped()) buttons.setPending(button, false);
      // While it waited, it didn't follow the change of player.
      if (isOthers()) buttons.syncButtons(id, order().includes(id));
    }
  }

  /** It holds the whole list: sent or taken over for another player, it would replace theirs. */
  async function saveOrder(worldIds: string[], own: number, view: number, owner?: string): Promise<void> {
    const isOwner = () => owner === deps.user()?.sub;
    let isWritten = false;
    try {
      const headers = { 'Content-Type': 'application/json' };
      const body = JSON.stringify({ worldIds });
      const options = { method: 'PUT', headers, body, sendWhile: isOwner };
      const answered = await send('order', options, 'favorite-order-save-failed');
      isWritten = own === revision && isOwner() && (!answered || setLocalOrder(answered));
    } catch (error) {
      deps.console.warn('Favorite order save failed', error);
    }
    if (own !== revision || !isOwner()) return;
    if (!isWritten) await reloadProfile();
    if (view === viewGeneration) deps.arrangeCards();
  }

  return {
    order,
    toggle,
    queueOrderSave(visibleIds, previousIds) {
      if (
        visibleIds.length === previousIds.length &&
        visibleIds.every((id, index) => id === previousIds[index])
      )
        return saves;
      const ids = cleanIds([...visibleIds, ...order().filter((id) => !previousIds.includes(id))]);
      setLocalOrder(ids);
      const own = ++revision;
      const view = viewGeneration;
      const owner = deps.user()?.sub;
      saves = saves.then(() => saveOrder(ids, own, view, owner)).catch((error) => deps.console.error(error));
      return saves;
    },
    showNotice: buttons.showLimit,
    refresh() {
      if (buttons.syncAll(order())) deps.arrangeCards();
    },
    release() {
      viewGeneration += 1;
      toggles.clear();
      buttons.release();
    },
    resources: () => ({ pendingToggles: toggles.size, noticeTimer: buttons.hasNoticeTimer }),
  };
}
