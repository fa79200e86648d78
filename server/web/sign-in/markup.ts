/*
 * Renders the sign-in page as one HTML string. renderSignInPage picks the language, and choices
 * then selects the local accounts, the Google button or a notice that nothing is set up. The ids
 * and data attributes written here are a contract with page.js, which finds its controls by them
 * and reads its settings from data-setup on the body. Account data and settings pass through
 * escaped, while the texts go in as they are and must be valid HTML.
 */
import { type ListedAccount, LOCAL_DOMAIN } from './local-accounts';
import { type SignInTexts, signInTexts } from './texts';
import type { WayBack } from './way-back';

export const GOOGLE_ORIGIN = 'https://accounts.google.com';

interface LocalSignIn {
  accounts: ListedAccount[];
  administratorEmail: string;
}

export interface SignInPage {
  language: string;
  wayBack?: WayBack;
  googleClientId: string;
  local?: LocalSignIn;
}

const escaped = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
/**
 * Folds a name into a hue from 0 to 359, so a name keeps its colour. 'Ab' starts with 65, and (65
 * * 31 + 98) % 360 gives 313.
 */
const hueOf = (name: string) => [...name].reduce((hue, sign) => (hue * 31 + sign.charCodeAt(0)) % 360, 0);

function accountButton({ sub, name, avatar, isAdmin }: ListedAccount, texts: SignInTexts): string {
  // Destructuring a string takes a whole code point, so an emoji stays intact; an empty name shows
  // a question mark.
  const [initial = '?'] = name;
  const face = avatar ? `<img src="${escaped(avatar)}" alt="">` : escaped(initial.toUpperCase());
  return `<li><button type="button" class="account" data-sub="${escaped(sub)}">
    <span class="face" style="--hue: ${hueOf(name)}" aria-hidden="true">${face}</span>
    <span class="name">${escaped(name)}</span>
    ${isAdmin ? `<span class="badge">${texts.administrator}</span>` : ''}
  </button></li>`;
}

function localChoices({ accounts, administratorEmail }: LocalSignIn, texts: SignInTexts): string {
  // Without accounts this is an empty string, which also drops the heading and the list below.
  const buttons = accounts.map((account) => accountButton(account, texts)).join('');
  // A bare name is completed with LOCAL_DOMAIN at sign-in, so the hint can omit it; an address in
  // another domain is shown whole.
  const administratorName = administratorEmail.replace(LOCAL_DOMAIN, '');
  return `<p class="lead">${texts.localLead}</p>
    ${buttons && `<h2>${texts.knownPlayers}</h2><ul class="accounts">${buttons}</ul>`}
    <h2><label for="name">${texts.newPlayer}</label></h2>
    <form id="new-player">
      <input id="name" maxlength="160" placeholder="${texts.namePlaceholder}" autocomplete="nickname" spellcheck="false" required autofocus>
      <button class="enter">${texts.enter}</button>
    </form>
    <p class="hint">${texts.administratorHint.replace('{name}', () => `<b>${escaped(administratorName)}</b>`)}</p>`;
}

function choices({ googleClientId, local }: SignInPage, texts: SignInTexts): string {
  if (local) return localChoices(local, texts);
  if (!googleClientId) return `<p class="lead">${texts.notSetUp}</p>`;
  return `<p class="lead">${texts.googleLead}</p><div id="google-button"></div>`;
}

export function renderSignInPage(page: SignInPage): string {
  const { language, texts } = signInTexts(page.language);
  const { wayBack, googleClientId } = page;
  // Travels as escaped JSON in an attribute, because the page's policy blocks inline scripts.
  const setup = { wayBack, texts, googleClientId, googleScript: `${GOOGLE_ORIGIN}/gsi/client` };
  // Without a way back the page gets neither controls nor script: page.js looks for the cancel
  // button as soon as it runs.
  const content = wayBack
    ? `<fieldset id="choices">
        ${choices(page, texts)}
        <p id="problem" role="alert"></p>
        <button type="button" id="cancel">${texts.cancel}</button>
      </fieldset>
      <p id="outcome" role="status"></p>
      <script type="module" src="/auth/page.js"></script>`
    : `<p class="lead">${texts.noWayBack}</p>`;

  return `<!doctype html>
<html lang="${language}">
<head>
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width, initial-scale=1">
  <title>${texts.title} · Quorravel</title>
  <link rel="icon" href="/assets/app_icon.png">
  <link rel="stylesheet" href="/auth/page.css">
</head>
<body data-setup="${escaped(JSON.stringify(setup))}">
  <img class="logo" src="/assets/logo.png" alt="Quorravel">
  <main>
    <h1>${texts.title}</h1>
    ${content}
  </main>
</body>
</html>`;
}
