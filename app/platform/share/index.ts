import { Directory, File, Paths } from 'expo-file-system';
import { shareAsync } from 'expo-sharing';
import { Share as systemShare } from 'react-native';
import { toFileName } from './toFileName';
import type { Share } from './types';

export { toFileName } from './toFileName';
export type { Share, SharedFile } from './types';

const FOLDER = 'shared';

let isSharingFile = false;

export const share: Share = {
  text: async (text) => void (await systemShare.share({ message: text })),

  async file({ name, mimeType, content, title }) {
    if (isSharingFile) throw new Error('Another file is being shared');
    isSharingFile = true;
    try {
      // Remove the previous copy only now: the chosen app may read its file long after the user has chosen it.
      removeCopy();
      // Use a new path: at the same one, the app that received the last file could read this one too.
      const folder = new Directory(Paths.cache, FOLDER, String(Date.now()));
      folder.create({ intermediates: true });
      const file = new File(folder, toFileName(name));
      file.write(content);
      await shareAsync(file.uri, { mimeType, dialogTitle: title });
    } finally {
      isSharingFile = false;
    }
  },

  removeCopy,
};

function removeCopy(): void {
  const shared = new Directory(Paths.cache, FOLDER);
  if (shared.exists) shared.delete();
}
