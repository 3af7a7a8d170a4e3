/*
 * Tells the user why a confirmed request did not go through. The error is examined for a payment
 * failure first, which supplies both the heading and the text; otherwise the heading follows from
 * the kind of request and describeFailure finds the text. The raw message of an Error is kept in a
 * collapsible section below, where it can be selected and copied. Nothing is retried here: the one
 * button calls onClose.
 */
import { Button, Icon, IconColor, Screen, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { Accordion } from '~/component-library/components/Accordions/Accordion';
import { RelayUnavailableError } from '~/core/RelayedPayments';
import { strings } from '~/locales/i18n';
import { describeObstacle } from '~/util/describeObstacle';
import { getPayFailure, getUnusedPurchase } from '~/util/pay';
import { isSignatureRequest } from './routing/shouldNavigateConfirmationModal';
import { ConfirmationSelectorsIDs } from './testIds';
import { type Failure, isOwnPayment } from './useConfirmActions';

/** Shown when a request fails after the user has confirmed it. */
export function ConfirmationFailed({ onClose, ...failure }: Failure & { onClose: () => void }) {
  // Everything except onClose is gathered into failure, so that it can be handed to
  // describeFailure whole.
  const { request, error } = failure;
  const tw = useTailwind();
  // This word becomes part of the translation keys below, so both values need a title and a
  // description under confirm.failure.
  const kind = isSignatureRequest(request.type) ? 'signature' : 'transaction';
  const payFailure = getPayFailure(error);
  // Filled into both payment texts, and unused when there is no payment failure.
  const bought = getUnusedPurchase(error);
  return (
    <Screen
      testID={ConfirmationSelectorsIDs.FAILURE}
      footer={
        <Button size="lg" isFullWidth onPress={onClose} testID={ConfirmationSelectorsIDs.FAILURE_CLOSE_BUTTON}>
          {strings(isOwnPayment(request) ? 'confirm.failure.go_back' : 'confirm.failure.close')}
        </Button>
      }
    >
      <View role="alert" style={tw('gap-3')}>
        <Icon name="Error" size="xl" color={IconColor.ErrorDefault} />
        <Text variant={TextVariant.HeadingLg}>
          {payFailure
            ? strings(`activity_details.outcomes.${payFailure}.title`, { bought })
            : strings(`confirm.failure.${kind}.title`)}
        </Text>
        <Text color={TextColor.TextAlternative}>
          {payFailure
            ? strings(`activity_details.outcomes.${payFailure}.text`, { bought })
            : describeFailure(failure, kind)}
        </Text>
      </View>
      {error instanceof Error ? (
        <Accordion title={strings('confirm.failure.details')} horizontalAlignment="Start" style={tw('mt-6')}>
          <Text
            variant={TextVariant.BodySm}
            color={TextColor.TextAlternative}
            numberOfLines={6}
            selectable
            twClassName="pt-2"
          >
            {error.message}
          </Text>
        </Accordion>
      ) : null}
    </Screen>
  );
}

/**
 * Goes from the most specific reason to the most general. For example, a RelayUnavailableError
 * gives the relay text even if isPaidByProvider is true, while a signature with no known obstacle
 * and no provider ends at confirm.failure.signature.description.
 */
function describeFailure({ error, isPaidByProvider }: Failure, kind: 'signature' | 'transaction'): string {
  if (error instanceof RelayUnavailableError) return strings('confirm.failure.relay_unavailable');
  // The const assertion keeps the key as a union of two literals instead of widening it to string.
  const general = isPaidByProvider ? 'money.not_begun_text' : (`confirm.failure.${kind}.description` as const);
  return describeObstacle(error) ?? strings(general);
}
