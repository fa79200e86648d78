/** The entry of classic.html, the page in the classic cabinet's frame. */
import { startDosEmulator } from '../classic/emulator/dos-emulator';
import { installEmulatorHost } from '../classic/emulator/emulator-host';

installEmulatorHost({ window, document, startDosEmulator });
