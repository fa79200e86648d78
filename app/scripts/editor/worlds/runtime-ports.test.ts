import { expect, it } from 'vitest';
import type { FetchWorlds } from '../persistence/world-requests';
import { createWorldSaves } from '../persistence/world-saves';
import type { EditorWorldsPorts } from './composition-ports';
import { createEditorWorldListRuntimePorts, createEditorWorldsScreenRuntimePorts } from './runtime-ports';

it('reads the list only once an order that the designer has just changed is stored whole', async () => {
  const calls: string[] = [];
  const _editorFetch: FetchWorlds = async (url, { method = 'GET' } = {}) => {
    calls.push(`${method} ${url}`);
    return Response.json({});
  };
  const own: Partial<EditorWorldsPorts> = { _editorFetch, _worldSaves: createWorldSaves(), WORLDS_API: '/w' };
  const api = own as EditorWorldsPorts;
  const { orderSave } = createEditorWorldListRuntimePorts(api);
  void orderSave.save([...'ba'].map((worldId, order) => ({ worldId, order })));
  await createEditorWorldsScreenRuntimePorts(api, () => {}).fetchWorlds('/w');
  expect(calls).toEqual(['PUT /w/b', 'PUT /w/a', 'GET /w']);
});
