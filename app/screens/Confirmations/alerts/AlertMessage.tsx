/*
 * Renders the text of an alert, and picks the one that explains why confirming is blocked.
 */
import { HelpText } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { AlertModalSelectorsIDs } from '../testIds';
import { useAlerts } from './AlertsContext';

/**
 * Content wins when both are given, and is returned without the danger styling. An empty message
 * draws nothing.
 */
export function AlertMessage({ content, alertMessage }: { content?: ReactNode; alertMessage?: string }) {
  if (content) return content;
  return alertMessage ? (
    <HelpText severity="danger" twClassName="text-center" testID="alert-message-banner">
      {alertMessage}
    </HelpText>
  ) : null;
}

/** Why the request cannot be confirmed. */
export function BlockingAlertMessage() {
  // The first blocking alert in the list speaks for all, so the order of the alerts decides which
  // reason is shown.
  const message = useAlerts().alerts.find(({ isBlocking }) => isBlocking)?.message;
  if (!message) return null;
  return (
    <View role="alert" testID={AlertModalSelectorsIDs.BLOCKING_MESSAGE}>
      {typeof message === 'string' ? <AlertMessage alertMessage={message} /> : <AlertMessage content={message} />}
    </View>
  );
}
