import type { SecurityAlertResponse } from '@nembra/transaction-controller';
import { AlertText } from '../AlertModal';

/** A verdict with the evidence that the service gives for it. */
export function BlockaidAlertContent({ message, response }: { message: string; response: SecurityAlertResponse }) {
  const features = Array.isArray(response.features) ? response.features : [];
  return <AlertText message={message} alertDetails={features.filter((feature) => typeof feature === 'string')} />;
}
