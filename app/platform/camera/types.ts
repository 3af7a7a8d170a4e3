import type { ComponentType } from 'react';

/** After `denied` the phone asks again; after `blocked` only its settings can allow the camera. */
export type CameraAccess = 'granted' | 'denied' | 'blocked' | 'absent';

export type CodeViewfinderProps = {
  /** Called again and again while a QR code is in sight. */
  onCode(text: string): void;
  onError(message: string): void;
};

export type Camera = {
  /** Asks the user, unless the answer is already known. */
  requestAccess(): Promise<CameraAccess>;
  /** Never asks. */
  getAccess(): Promise<CameraAccess>;
  openSettings(): Promise<void>;
  /** Fills its parent with what the camera sees. */
  CodeViewfinder: ComponentType<CodeViewfinderProps>;
};
