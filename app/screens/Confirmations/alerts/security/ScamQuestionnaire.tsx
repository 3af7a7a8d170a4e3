/*
 * Draws the questionnaire whose state lives in `useScamQuestionnaire`: one question at a time,
 * then a warning if an answer was a red flag. `onPass` is reached in two ways, through the hook
 * after a clean run or from the warning when the user continues anyway. Stopping at the warning
 * rejects the request instead.
 */
import {
  Button,
  Icon,
  IconColor,
  ProgressRuler,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { RadioButton } from '~/component-library/components/Form/RadioButton';
import { HelpLinks } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import { openHelpLink } from '~/util/openHelpLink';
import { useConfirmationContext } from '../../ConfirmationContext';
import { ConfirmationSheet } from '../../sheets/ConfirmationSheet';
import { ScamQuestionnaireSelectorsIDs as IDs } from '../../testIds';
import { TOTAL_QUESTIONS, useScamQuestionnaire } from './useScamQuestionnaire';

/** Shown before the last confirmation of known theft, because most victims are being talked into it at that moment. */
export function ScamQuestionnaire({ onPass }: { onPass: () => void }) {
  const tw = useTailwind();
  const { reject } = useConfirmationContext();
  // The hook calls `onPass` itself only when no answer is "yes". `back` is undefined on the first
  // question, so the sheet gets no back handler there; from the warning it returns to the last
  // question.
  const { question, step, selected, select, next, back, complete, trackSupportContacted } =
    useScamQuestionnaire(onPass);

  // There is no question once the step has moved past the last one. With three questions that is
  // step 3, which is reached only with at least one "yes".
  if (!question) {
    // Runs during render and returns the press handler, so each button pairs its status with its
    // own way out. The outcome is recorded before leaving, while the questionnaire is still in
    // place.
    const finish = (status: 'stopped' | 'continued', leave: () => void) => () => {
      complete(status);
      leave();
    };
    // Neither rejects nor passes the request: the warning stays open behind the help page, and no
    // outcome is recorded until the user stops or continues.
    const contactSupport = () => {
      trackSupportContacted();
      openHelpLink(HelpLinks.SUPPORT);
    };
    return (
      <ConfirmationSheet title={strings('confirm.scam.title')} onBack={back} testID={IDs.WARNING}>
        <View style={tw('gap-4')}>
          <Icon name="Danger" size="xl" color={IconColor.ErrorDefault} />
          <Text variant={TextVariant.HeadingLg}>{strings('confirm.scam.warning')}</Text>
          <Text color={TextColor.TextAlternative}>{strings('confirm.scam.explanation')}</Text>
          <View style={tw('gap-2 pt-2')}>
            <Button size="lg" isFullWidth onPress={finish('stopped', reject)} testID={IDs.STOP_BUTTON}>
              {strings('confirm.scam.stop')}
            </Button>
            <Button size="lg" variant="secondary" isFullWidth onPress={contactSupport} testID={IDs.SUPPORT_BUTTON}>
              {strings('confirm.scam.support')}
            </Button>
            <Button
              size="lg"
              variant="tertiary"
              isFullWidth
              onPress={finish('continued', onPass)}
              testID={IDs.CONTINUE_BUTTON}
            >
              {strings('confirm.scam.go_on')}
            </Button>
          </View>
        </View>
      </ConfirmationSheet>
    );
  }
  // Steps count from 0, so the ruler adds 1: with three questions, step 0 fills a third and is
  // announced as step 1 of 3. The next button stays disabled until an answer is selected, in line
  // with the same check inside `next`.
  return (
    <ConfirmationSheet title={strings('confirm.scam.title')} onBack={back} testID={IDs.QUESTION}>
      <View style={tw('gap-4')}>
        <ProgressRuler
          progress={(step + 1) / TOTAL_QUESTIONS}
          fields={TOTAL_QUESTIONS}
          size="sm"
          accessibilityLabel={strings('confirm.scam.title')}
          accessibilityValueText={strings('confirm.step', { step: step + 1, count: TOTAL_QUESTIONS })}
        />
        <Text variant={TextVariant.HeadingLg}>{strings(`confirm.scam.${question.id}.question`)}</Text>
        <Text color={TextColor.TextAlternative}>{strings(`confirm.scam.${question.id}.detail`)}</Text>
        <View role="radiogroup" style={tw('gap-4 py-2')}>
          {(['yes', 'no'] as const).map((answer) => (
            <RadioButton
              key={answer}
              label={strings(`confirm.scam.${answer}`)}
              isChecked={selected === answer}
              onPress={() => select(answer)}
              testID={IDs.answer(answer)}
            />
          ))}
        </View>
        <Button size="lg" isFullWidth isDisabled={!selected} onPress={next} testID={IDs.NEXT_BUTTON}>
          {strings('confirm.scam.next')}
        </Button>
      </View>
    </ConfirmationSheet>
  );
}
