import type { ClientErrorLogDeps, ClientErrorReport } from './client-error-log-types';

export interface ClientErrorFeedDeps extends Pick<ClientErrorLogDeps, 'editorApi' | 'fetchErrors'> {
  /** Whether the reports may be read now. */
  isAllowed(): boolean;
  /** A load has begun or ended, or a report is gone. */
  onChange(): void;
}

/** The reports that the backend holds, page by page in its own order. */
export interface ClientErrorFeed {
  readonly reports: readonly ClientErrorReport[];
  readonly isLoading: boolean;
  /** The last page could not be had; no other is asked for until everything is forgotten. */
  readonly hasFailed: boolean;
  readonly hasMore: boolean;
  load(): Promise<void>;
  delete(report: ClientErrorReport): Promise<void>;
  /** Drops what is loaded, and the answer that is waited for. */
  forget(): void;
}

interface ErrorPage {
  errors?: ClientErrorReport[];
  nextToken?: string;
}

/** A page may be empty and still have others behind it. */
const MAX_REQUESTS = 20;

export function createClientErrorFeed(deps: ClientErrorFeedDeps): ClientErrorFeed {
  const address = `${deps.editorApi}/admin/client-errors`;
  let reports: ClientErrorReport[] = [];
  let nextToken = '';
  let hasFailed = false;
  let isLoading = false;
  let generation = 0;

  async function request(url: string, method = 'GET'): Promise<Response> {
    const response = await deps.fetchErrors(url, { method, authInteractive: false });
    if (!response.ok) throw new Error(`Client errors: ${response.status}`);
    return response;
  }

  async function requestPage(token: string): Promise<Required<ErrorPage>> {
    const query = token && `?nextToken=${encodeURIComponent(token)}`;
    const page: ErrorPage = await (await request(address + query)).json();
    const next = page.nextToken ?? '';
    return { errors: Array.isArray(page.errors) ? page.errors : [], nextToken: next === token ? '' : next };
  }

  async function loadPages(isWanted: () => boolean): Promise<void> {
    for (let sent = 0; sent < MAX_REQUESTS; sent += 1) {
      const page = await requestPage(nextToken);
      if (!isWanted()) return;
      reports = [...reports, ...page.errors];
      nextToken = page.nextToken;
      if (page.errors.length > 0 || !nextToken) break;
    }
    hasFailed = false;
  }

  return {
    get reports() {
      return reports;
    },
    get isLoading() {
      return isLoading;
    },
    get hasFailed() {
      return hasFailed;
    },
    get hasMore() {
      return nextToken !== '';
    },
    async load() {
      if (isLoading || !deps.isAllowed()) return;
      const startedIn = generation;
      isLoading = true;
      deps.onChange();
      try {
        await loadPages(() => startedIn === generation && deps.isAllowed());
      } catch {
        if (startedIn === generation) hasFailed = true;
      }
      if (startedIn !== generation) return;
      isLoading = false;
      deps.onChange();
    },
    async delete(report) {
      await request(`${address}/${encodeURIComponent(report.id ?? '')}`, 'DELETE');
      reports = reports.filter((other) => other !== report);
      deps.onChange();
    },
    forget() {
      generation += 1;
      reports = [];
      nextToken = '';
      hasFailed = false;
      isLoading = false;
    },
  };
}
