import { fileStorage } from '~/platform/file-storage';
import { diskFolder, simulatedPhone } from '~/platform/simulated-phone';
import { clearVornSessions } from '~/util/vorn';

/** Resets the simulated phone. This runs before every screen test. */
export async function clearPhone(): Promise<void> {
  simulatedPhone.restoreDefaults();
  localStorage.clear();
  for (const name of await fileStorage.list()) await fileStorage.remove(name);
  await clearVornSessions();
  for (const folder of ['secrets', 'older', 'preferences'].map(diskFolder)) {
    for (const key of await folder.names()) await folder.remove(key);
  }
}
