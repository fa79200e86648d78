// @vitest-environment happy-dom
import { describe, expect, it, vi } from 'vitest';
import { createEditorSessionGeneration } from './session-generation';
import { createEditorStylesSession } from './styles-session';

// The older load is aborted as soon as the newer one is set. Its late finish must not empty the
// slot, or the end of the visit would find nothing to abort. The token is 1 and invalidating moves
// the sequence to 2, so it is no longer current.
it('a late world load does not hide the newer one from the end of the visit', () => {
  const generation = createEditorSessionGeneration();
  const [older, newer] = [new AbortController(), new AbortController()];
  const token = generation.begin();
  generation.setWorldLoad(older);
  generation.setWorldLoad(newer);
  generation.finishWorldLoad(older);
  expect([older.signal.aborted, newer.signal.aborted]).toEqual([true, false]);
  generation.invalidate();
  expect([newer.signal.aborted, generation.isCurrent(token)]).toEqual([true, false]);
});

describe('the style sheets', () => {
  function setUp(anchor = 'slot') {
    // Outside the page the links load nothing, and the test says how they fare.
    const head = document.createElement('div');
    head.innerHTML = '<meta id="slot">';
    vi.spyOn(document, 'getElementById').mockImplementation((id) => head.querySelector(`#${id}`));
    const sheets = ['a', 'b'].map((name) => ({ name, address: `${name}.css` }));
    const links = () => head.querySelectorAll('link');
    return { styles: createEditorStylesSession(document, [{ anchor, sheets }]), links };
  }

  // The first sheet loads in both rows, and the second decides. With an error the results are true
  // and false, so the good link goes too and none is left.
  it.each([
    ['load', true, 2],
    ['error', false, 0],
  ])('after a last %s', async (outcome, result, left) => {
    const { styles, links } = setUp();
    const mounting = styles.mount();
    // A second call during the mount gets the same promise and inserts no more links.
    expect(styles.mount()).toBe(mounting);
    links()[0]?.dispatchEvent(new Event('load'));
    links()[1]?.dispatchEvent(new Event(outcome));
    expect(await mounting).toBe(result);
    expect(links()).toHaveLength(left);
  });

  // The first mount holds token 1, the release makes it 2 and the next mount 3. The two links left
  // are therefore those of the second mount, which still waits.
  it('a released mount fails without touching the next one', async () => {
    const { styles, links } = setUp();
    const first = styles.mount();
    styles.release();
    styles.mount();
    expect(await first).toBe(false);
    expect(links()).toHaveLength(2);
  });

  it('need their place in the page', async () => {
    await expect(setUp('gone').styles.mount()).rejects.toThrow('Missing editor style anchor: gone');
  });
});
