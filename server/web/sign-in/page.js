// Runs in the sign-in page: gets a credential and carries it back to the game.

/** The game closes its popup as soon as it has the answer; one that is still open by then was not heard. */
const ANSWER_WAIT_MS = 4000;

/**
 * wayBack is present, as the server adds this script only to a page that has one.
 */
const { wayBack, texts, googleClientId, googleScript } = JSON.parse(document.body.dataset.setup);
const element = (id) => document.getElementById(id);

function showOutcome(text, kind) {
  element('choices').hidden = true;
  element('outcome').textContent = text;
  element('outcome').className = kind;
}

/**
 * Enables the fieldset again, so that the player can retry. The name field exists only for the
 * local sign-in.
 */
function showProblem(text) {
  element('choices').disabled = false;
  element('problem').textContent = text;
  element('name')?.focus();
}

/**
 * keepalive lets a request outlive the page, which the cancel sent on pagehide depends on.
 */
const postJson = (address, body) =>
  fetch(address, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
    keepalive: true,
  });

/** Each completes with whether the game has got the answer. */
const carriers = {
  async loopback(answer) {
    return (await postJson(wayBack.address, { state: wayBack.state, ...answer })).ok;
  },

  popup(answer) {
    const message = { source: 'quorravel-auth', state: wayBack.state, ...answer };
    // The timer and the game's reply settle the same promise, and the first one counts. For
    // another origin no reply is listened for, so only the timer completes it, with false.
    return new Promise((resolve) => {
      setTimeout(resolve, ANSWER_WAIT_MS, false);
      // The browser delivers the message only if the opener is still at this origin.
      if (wayBack.origin !== location.origin) return window.opener.postMessage(message, wayBack.origin);
      // A page of the same origin is reached without window.opener; the state in the channel's
      // name keeps the exchange to this one sign-in.
      const channel = new BroadcastChannel(`quorravel-auth:${wayBack.state}`);
      channel.onmessage = ({ data }) => {
        if (data?.source === 'quorravel-game' && data.type === 'received') resolve(true);
      };
      channel.postMessage(message);
    });
  },

  // A cancel has no credential and opens nothing. The page does not learn whether the app took the
  // link, so it reports true.
  async 'app-link'({ credential }) {
    if (credential) location.href = `quorravel://auth?credential=${encodeURIComponent(credential)}`;
    return true;
  },
};

/**
 * Set once an answer is on its way, so that closing the window afterwards does not send a cancel
 * as well.
 */
let hasAnswered = false;

async function carryBack(answer) {
  hasAnswered = true;
  element('choices').disabled = true;
  // A carrier that rejects, for instance because nothing listens on the loopback port, counts as
  // not arrived.
  const arrived = await carriers[wayBack.kind](answer).catch(() => false);
  // A cancel is confirmed whether or not the game heard it. A lost credential returns early, which
  // keeps the popup open with its message.
  if (answer.type === 'cancel') showOutcome(texts.cancelled, 'cancelled');
  else if (arrived) showOutcome(texts.complete, 'complete');
  else return showOutcome(texts.gameGone, 'failed');
  if (wayBack.kind === 'popup') window.close();
}

async function signInLocally(choice) {
  // Disabling the fieldset disables all controls in it, so a second click cannot start another
  // sign-in.
  element('choices').disabled = true;
  element('problem').textContent = '';
  const response = await postJson('/auth/local', choice).catch(() => undefined);
  // 400 means that the server refused the input; other statuses and a failed connection share the
  // general text.
  if (!response?.ok) return showProblem(response?.status === 400 ? texts.badName : texts.failed);
  await carryBack({ type: 'credential', credential: (await response.json()).credential });
}

function showGoogleButton(holder) {
  const script = document.createElement('script');
  script.src = googleScript;
  script.onerror = () => showProblem(texts.failed);
  script.onload = () => {
    const { id } = window.google.accounts;
    id.initialize({
      client_id: googleClientId,
      callback: ({ credential }) => carryBack({ type: 'credential', credential }),
    });
    id.renderButton(holder, {
      theme: 'filled_black',
      size: 'large',
      shape: 'pill',
      locale: document.documentElement.lang,
    });
  };
  document.head.append(script);
}

for (const button of document.querySelectorAll('.account')) {
  button.addEventListener('click', () => signInLocally({ sub: button.dataset.sub }));
}
element('new-player')?.addEventListener('submit', (event) => {
  event.preventDefault();
  signInLocally({ name: element('name').value });
});
element('cancel').addEventListener('click', () => carryBack({ type: 'cancel' }));
// Whoever closes the window has cancelled, too. The game would wait on.
window.addEventListener('pagehide', () => {
  if (!hasAnswered) carriers[wayBack.kind]({ type: 'cancel' }).catch(() => {});
});
if (element('google-button')) showGoogleButton(element('google-button'));
