import type { ComponentType } from 'react';

/** After `denied`, the phone can ask again. After `blocked`, the user can allow the camera only in the settings. */
export type CameraAccess = 'granted' | 'denied' | 'blocked' | 'absent';

export type CodeViewfinderProps = {
  /** Called repeatedly while a QR code is visible. */
  onCode(text: string): void;
  onError(message: string): void;
};

export type Camera = {
  /** Asks the user, unless they have answered before. */
  requestAccess(): Promise<CameraAccess>;
  /** Reads the current permission without asking the user. */
  getAccess(): Promise<CameraAccess>;
  openSettings(): Promise<void>;
  /** Shows the camera's picture, as large as its parent. */
  CodeViewfinder: ComponentType<CodeViewfinderProps>;
};
