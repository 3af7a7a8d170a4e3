import { fileStorage } from '~/platform/file-storage';
import { diskFolder, simulatedPhone } from '~/platform/simulated-phone';
import { clearVornSessions } from '~/util/vorn';

/** Makes the phone as new. Every screen test begins so. */
export async function clearPhone(): Promise<void> {
  simulatedPhone.restoreDefaults();
  localStorage.clear();
  for (const name of await fileStorage.list()) await fileStorage.remove(name);
  await clearVornSessions();
  const secrets = diskFolder('secrets');
  for (const key of await secrets.names()) await secrets.remove(key);
}
