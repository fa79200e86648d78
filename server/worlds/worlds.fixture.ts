/*
 * Sets up designers, worlds and pictures for tests. `makeWorld` takes a world through the editor's
 * routes to the wanted state, so the server's own checks apply at each step.
 */
import sharp from 'sharp';
import type { TestClient, TestService } from '../service.fixture';

export const LEVELS = ['a', 'b', 'c'].map((id) => ({ id, missions: [{ kind: 'any', count: 8 }] }));

export async function designer(service: TestService, name: string): Promise<TestClient> {
  // Without accepted terms, `admitDesigner` would refuse the editor's routes.
  await service.as(name).post('/user/editor-terms/accept', { version: '1.0' });
  return service.as(name);
}

/** A new world in that state: its id, and its path in the editor. */
export async function makeWorld(
  service: TestService,
  state: 'draft' | 'pending' | 'approved',
  name = 'Garden',
) {
  const ana = await designer(service, 'ana');
  const id: string = (await ana.post('/editor/worlds', { name, language: 'es', levels: LEVELS })).body
    .worldId;
  const path = `/editor/worlds/${id}`;
  // An approved world takes this step too, because `changeVisibility` refuses to approve one that
  // isn't public.
  if (state !== 'draft') await ana.put(path, { isPublic: true });
  if (state === 'approved') await service.as('admin').put(path, { approved: true });
  return { id, path };
}

/**
 * The Exif entry lets a test see whether metadata survives.
 */
export const picture = (format: 'jpeg' | 'png', width: number, height: number, background = 'red') =>
  sharp({ create: { width, height, channels: 3, background } })
    .withExif({ IFD0: { Artist: 'Ana Secret' } })
    .toFormat(format)
    .toBuffer();
