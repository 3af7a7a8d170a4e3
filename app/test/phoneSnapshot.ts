import { fastStorage } from '~/platform/fast-storage';
import { diskFolder } from '~/platform/simulated-phone';
import { clearPhone } from './clearPhone';

export type PhoneSnapshot = {
  files: [string, string][];
  secrets: [string, string][];
  values: [string, string][];
};

const folders = { files: diskFolder('files'), secrets: diskFolder('secrets') };

/** Copies all data on the phone, as a process that is killed now would leave it. */
export async function takeSnapshot(): Promise<PhoneSnapshot> {
  const values = fastStorage.keys().map((key): [string, string] => [key, fastStorage.get(key) ?? '']);
  const readAll = async ({ names, read }: (typeof folders)['files']) =>
    Promise.all((await names()).map(async (name): Promise<[string, string]> => [name, (await read(name)) ?? '']));
  return { files: await readAll(folders.files), secrets: await readAll(folders.secrets), values };
}

export async function restoreSnapshot({ files, secrets, values }: PhoneSnapshot): Promise<void> {
  await clearPhone();
  for (const [name, text] of files) await folders.files.write(name, text);
  for (const [name, text] of secrets) await folders.secrets.write(name, text);
  for (const [key, value] of values) fastStorage.set(key, value);
}
