/**
 * Replaces the loading bar by the news that the game couldn't start, with a way to try again. Its texts stand
 * here because the translations may be what failed.
 */
const TEXTS: Record<string, { message: string; reload: string }> = {
  en: { message: 'Quorravel could not start.', reload: 'Try again' },
  es: { message: 'No se ha podido iniciar Quorravel.', reload: 'Reintentar' },
  'zh-CN': { message: 'Quorravel 无法启动。', reload: '重试' },
};

export interface BootFailureDeps {
  document: Document;
  reload: () => void;
}

export function showBootFailure({ document, reload }: BootFailureDeps): void {
  const page = document.documentElement;
  const texts = TEXTS[page.lang] ?? TEXTS.en!;
  const screen = document.getElementById('loading-screen') ?? document.createElement('div');
  screen.id = 'loading-screen';
  screen.classList.add('failed');

  const message = document.createElement('p');
  message.id = 'loading-failure';
  message.setAttribute('role', 'alert');
  message.textContent = texts.message;
  const button = document.createElement('button');
  button.id = 'loading-reload';
  button.type = 'button';
  button.textContent = texts.reload;
  button.addEventListener('click', reload);

  document.getElementById('loading-failure')?.remove();
  document.getElementById('loading-reload')?.remove();
  (screen.querySelector('.loading-core') ?? screen).append(message, button);
  if (!screen.isConnected) document.body.append(screen);
  button.focus();
}
