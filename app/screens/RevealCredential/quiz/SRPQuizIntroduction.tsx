import { Box, ButtonVariant, Icon, IconSize } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { SrpQuizGetStartedSelectorsIDs, SrpQuizGetStartedSelectorsText } from '../testIds';
import { QuizContent } from './QuizContent';

export function SRPQuizIntroduction({ onStart, dismiss }: { onStart: () => void; dismiss: () => void }) {
  return (
    <QuizContent
      header={strings('srp_security_quiz.title')}
      image={<LockedPaper />}
      title={{
        content: strings('srp_security_quiz.introduction'),
        testID: SrpQuizGetStartedSelectorsText.INTRODUCTION,
      }}
      buttons={[
        {
          label: strings('srp_security_quiz.get_started'),
          onPress: onStart,
          variant: ButtonVariant.Primary,
          testID: SrpQuizGetStartedSelectorsIDs.BUTTON,
        },
      ]}
      dismiss={dismiss}
    />
  );
}

const WORD_WIDTHS = [44, 58, 36, 52, 60, 40, 56, 34, 48, 62, 38, 50];

/** An illustration of twelve unreadable words under a lock. It is drawn in code, so that it follows the theme. */
function LockedPaper() {
  return (
    <Box
      aria-hidden
      twClassName="mb-3 items-center gap-5 rounded-2xl bg-section p-6"
      style={{ width: 190, height: 220 }}
    >
      <Icon name="Lock" size={IconSize.Xl} />
      <Box twClassName="w-full flex-row flex-wrap">
        {WORD_WIDTHS.map((width) => (
          <Box key={width} twClassName="h-5 w-1/2 justify-center">
            <Box twClassName="h-1.5 rounded-full bg-icon-muted" style={{ width }} />
          </Box>
        ))}
      </Box>
    </Box>
  );
}
