/** Whether the direct distribution's own account session is signed in. */
export interface DirectAccessState {
  readonly authenticated: boolean;
  setAuthenticated(value: unknown): void;
  /** The backend takes the session no longer. */
  unauthorized(): void;
  reset(): void;
}

export function createDirectAccessState(): DirectAccessState {
  let authenticated = false;
  const clear = () => {
    authenticated = false;
  };
  return {
    get authenticated() {
      return authenticated;
    },
    setAuthenticated(value) {
      authenticated = Boolean(value);
    },
    unauthorized: clear,
    reset: clear,
  };
}
