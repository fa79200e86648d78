/** The edition of the editor's terms that the page shows and the service asks for. A new one is accepted anew. */
export const EDITOR_TERMS_EDITION = { version: '1.0', updatedAt: '2026-08-02' } as const;
