import { Box, useTailwind, useThemeColors } from '@nembra/design-system';
import { ScrollView } from 'react-native';
import { strings } from '~/locales/i18n';
import { SRPQuizIntroduction } from './SRPQuizIntroduction';
import { SRPSecurityQuiz, type SRPSecurityQuizProps } from './SRPSecurityQuiz';
import { QuizStage } from './useSRPQuiz';

/** Two questions about keeping the recovery phrase safe, on a card over the previous screen. */
export function SRPQuiz({ quiz, onComplete, dismiss }: SRPSecurityQuizProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  return (
    <Box twClassName="flex-1 justify-center px-4 py-12" style={{ backgroundColor: colors['overlay-default'] }}>
      <Box
        role="dialog"
        aria-modal
        accessibilityLabel={strings('srp_security_quiz.title')}
        twClassName="shrink"
        style={{ minHeight: 300, borderRadius: 10, backgroundColor: colors['background-elevated1'] }}
      >
        <ScrollView contentContainerStyle={tw('grow px-6 py-4')}>
          {quiz.stage === QuizStage.introduction ? (
            <SRPQuizIntroduction onStart={quiz.start} dismiss={dismiss} />
          ) : (
            <SRPSecurityQuiz quiz={quiz} onComplete={onComplete} dismiss={dismiss} />
          )}
        </ScrollView>
      </Box>
    </Box>
  );
}
