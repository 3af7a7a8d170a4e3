import type { View } from 'react-native';

export type ViewPicture = {
  /** Puts a picture of a view, as it is drawn now, on the clipboard. Fails when it is not there. */
  copy(view: View): Promise<void>;
};
