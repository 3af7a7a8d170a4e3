import {
  Button,
  type ButtonProps,
  ButtonSize,
  type IconAlertSeverity,
  Screen,
  type ScreenProps,
  Text,
  TextColor,
  TitleAlert,
  TitleStandard,
} from '@nembra/design-system';
import type { ReactNode } from 'react';

type NoticeScreenProps = Pick<ScreenProps, 'onBack' | 'onClose' | 'testID'> & {
  severity?: IconAlertSeverity;
  barTitle?: string;
  title: string;
  description: string;
  /** The screen's buttons. */
  children?: ReactNode;
};

/** A full screen with a message, and buttons to continue. */
export function NoticeScreen({ severity, barTitle, title, description, children, ...screen }: NoticeScreenProps) {
  return (
    <Screen {...screen} title={barTitle} footer={children}>
      {severity ? <TitleAlert severity={severity} title={title} /> : <TitleStandard title={title} />}
      <Text color={TextColor.TextAlternative} twClassName="mt-3">
        {description}
      </Text>
    </Screen>
  );
}

export function NoticeAction({ label, ...props }: Omit<ButtonProps, 'children'> & { label: string }) {
  return (
    <Button size={ButtonSize.Lg} isFullWidth {...props}>
      {label}
    </Button>
  );
}
