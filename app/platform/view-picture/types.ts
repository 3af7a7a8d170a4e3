import type { View } from 'react-native';

export type ViewPicture = {
  /** Puts a picture of a view, as it is drawn now, on the clipboard. Fails when it is not there. */
  copy(view: View): Promise<void>;
  /** Gives the same picture as the bytes of a PNG file. */
  read(view: View): Promise<Uint8Array<ArrayBuffer>>;
  /** Gives a small picture of it, as an address to draw. Absent in a browser, which lets nobody see into a page's frame. */
  capture?(view: View): Promise<string>;
};
