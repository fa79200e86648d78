/** All that the main process asks of whatever draws its windows. */
export interface Shell {
  /** From now on this answers every request for an address of the app's origin. */
  serve(answer: (address: string) => Promise<ShellAnswer>): void;
  /** The one visible window. */
  openWindow(options: WindowOptions): Promise<ShellWindow>;
  openHiddenWindow(options: PageOptions): Promise<ShellPage>;
  /** Closes every window, and settles when what they stored is on disk. */
  quit(): Promise<void>;
}

export interface ShellAnswer {
  status: number;
  type: string;
  body: Uint8Array | string;
}

export interface PageOptions {
  /** From `pageScript`. It runs in the top frame, before the page's own scripts. */
  script: string;
  /** What it answers or throws reaches the script that asked. */
  onRequest(sender: Sender, channel: string, args: unknown[]): unknown;
}

export interface WindowOptions extends PageOptions {
  minWidth: number;
  minHeight: number;
  /** Leaves the keys for the developer tools and for reloading to the shell. */
  developerKeys: boolean;
  onFullscreenChanged(fullscreen: boolean): void;
  onFocusChanged(focused: boolean): void;
  /** The page wanted a new window, or to leave the app. It got neither. */
  onAddressRefused(address: string): void;
  onClosed(): void;
}

export interface Sender {
  page: ShellPage;
  address: string;
}

export interface ShellPage {
  /** Fails when the address can't be loaded. */
  load(address: string): Promise<void>;
  /** Runs the step at once, or when the page that is loading has finished. */
  whenLoaded(step: () => void): void;
  /** Reaches the listeners that the page's script has on this channel right now. */
  push(channel: string, value?: unknown): void;
  isDestroyed(): boolean;
  destroy(): Promise<void>;
}

export interface ShellWindow extends ShellPage {
  isFullscreen(): Promise<boolean>;
  /** Answers what the window reports after the change. */
  setFullscreen(fullscreen: boolean): Promise<boolean>;
  /** Restores the window if it is minimised, and gives its page the keyboard. */
  focus(): Promise<void>;
}

/** A page script's line to the main process. Values cross as JSON, bytes as bytes. */
export interface PageLink {
  invoke(channel: string, ...args: unknown[]): Promise<unknown>;
  /** Holds the page up until the answer is there. */
  invokeBlocking(channel: string): unknown;
  /** Returns what removes the listener. */
  on(channel: string, listener: (value: unknown) => void): () => void;
}

/** The script travels as its source text: it can use its two arguments and the page's globals, nothing else. */
export const pageScript = <Input>(script: (link: PageLink, input: Input) => void, input: Input): string =>
  `(link) => (${script})(link, ${JSON.stringify(input)})`;
