import { Share as systemShare } from 'react-native';
import type { Share } from './types';

export type { Share } from './types';

export const share: Share = {
  text: async (text) => void (await systemShare.share({ message: text })),
};
