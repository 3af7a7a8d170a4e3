import { Alert } from 'react-native';
import type { AlertContent } from './types';

/** Tells the user something that they have to confirm. */
export function showAlert({ title, message }: AlertContent): void {
  Alert.alert(title, message);
}
