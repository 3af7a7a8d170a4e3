/*
 * Puts the app's camera contract on top of expo-camera. Both permission calls translate their
 * response with `toAccess`, and the viewfinder is a CameraView that reports only QR codes.
 * Requesting access runs inside `whilePhoneAsks`, since the system may show its question then;
 * reading the current permission does not.
 */
import { CameraView, Camera as ExpoCamera, type PermissionResponse } from 'expo-camera';
import { createElement } from 'react';
import { Linking, StyleSheet } from 'react-native';
import { whilePhoneAsks } from '~/platform/phone-question';
import type { Camera, CameraAccess } from './types';

export type { Camera, CameraAccess, CodeViewfinderProps } from './types';

export const camera: Camera = {
  requestAccess: async () => toAccess(await whilePhoneAsks(() => ExpoCamera.requestCameraPermissionsAsync())),
  getAccess: async () => toAccess(await ExpoCamera.getCameraPermissionsAsync()),
  openSettings: () => Linking.openSettings(),
  CodeViewfinder: ({ onCode, onError }) =>
    createElement(CameraView, {
      style: StyleSheet.absoluteFill,
      barcodeScannerSettings: { barcodeTypes: ['qr'] },
      // Prefer `raw`: `data` is a display text, which may be shortened.
      onBarcodeScanned: ({ raw, data }) => onCode(raw ?? data),
      onMountError: ({ message }) => onError(message),
    }),
};

function toAccess({ granted, canAskAgain }: PermissionResponse): CameraAccess {
  // Test `granted` first: `canAskAgain` only tells the two refusals apart, so false for both gives
  // 'blocked'.
  if (granted) return 'granted';
  return canAskAgain ? 'denied' : 'blocked';
}
