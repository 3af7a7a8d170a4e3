import {
  Box,
  Button,
  ButtonIcon,
  ButtonSize,
  ButtonVariant,
  Text,
  TextColor,
  TextVariant,
  useControlWords,
} from '@nembra/design-system';
import type { ReactNode } from 'react';
import { HelpLinks } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import { openHelpLink } from '~/util/openHelpLink';

export type QuizButton = { label: string; onPress: () => void; variant: ButtonVariant; testID?: string };

export type QuizContentProps = {
  header: string;
  image?: ReactNode;
  icon?: ReactNode;
  title: { content: string; color?: TextColor; testID: string };
  content?: string;
  /** Shown above "Learn more". */
  buttons: QuizButton[];
  dismiss: () => void;
};

export function QuizContent({ header, image, icon, title, content, buttons, dismiss }: QuizContentProps) {
  const words = useControlWords();
  const learnMore: QuizButton = {
    label: strings('srp_security_quiz.learn_more'),
    onPress: () => openHelpLink(HelpLinks.RECOVERY_PHRASE),
    variant: ButtonVariant.Tertiary,
  };
  return (
    <Box twClassName="grow gap-6">
      <Box twClassName="flex-row items-center">
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="ml-8 flex-1 text-center">
          {header}
        </Text>
        <ButtonIcon iconName="Close" accessibilityLabel={words.close} onPress={dismiss} twClassName="-mr-2" />
      </Box>
      <Box twClassName="grow items-center gap-3" accessibilityLiveRegion="polite">
        {image}
        {icon}
        <Text
          variant={TextVariant.HeadingMd}
          color={title.color}
          accessibilityRole="header"
          twClassName="self-stretch text-center"
          testID={title.testID}
        >
          {title.content}
        </Text>
        {content ? (
          <Text color={TextColor.TextAlternative} twClassName="self-stretch text-center">
            {content}
          </Text>
        ) : null}
      </Box>
      <Box gap={3}>
        {[...buttons, learnMore].map(({ label, ...button }) => (
          <Button key={label} size={ButtonSize.Lg} isFullWidth {...button}>
            {label}
          </Button>
        ))}
      </Box>
    </Box>
  );
}
