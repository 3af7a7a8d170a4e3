import { type IconAlertSeverity, Screen, Text, TextColor, TitleAlert } from '@nembra/design-system';
import type { ReactNode } from 'react';

type RecoveryPageProps = { severity: IconAlertSeverity; title: string; description: string; children: ReactNode };

/** A step of the recovery: what has happened, and the buttons that lead on. */
export function RecoveryPage({ severity, title, description, children }: RecoveryPageProps) {
  return (
    <Screen footer={children}>
      <TitleAlert severity={severity} title={title} />
      <Text color={TextColor.TextAlternative} twClassName="mt-3">
        {description}
      </Text>
    </Screen>
  );
}
