import type { View } from 'react-native';

export type ViewPicture = {
  /** Copies a picture of the view to the clipboard. Rejects if the view is not mounted. */
  copy(view: View): Promise<void>;
  /** Returns a picture of the view as the bytes of a PNG file. */
  read(view: View): Promise<Uint8Array<ArrayBuffer>>;
  /**
   * Returns a small picture of the view as a data URI. Absent in the browser, which does not allow capturing a page's
   * frame.
   */
  capture?(view: View): Promise<string>;
};
