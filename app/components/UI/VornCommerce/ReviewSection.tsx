import { Button, ButtonSize, ButtonVariant, Text, useTailwind } from '@nembra/design-system';
import { isFinalVornStatus } from '@nembra/vorn-protocol';
import { View } from 'react-native';
import { CollapsibleSection } from '~/components/UI/VornProgramme';
import type { VornPaymentToReview } from '~/core/VornWorkflows';
import { strings } from '~/locales/i18n';
import { CopyRow, writeAmount } from './pieces';
import { EcosystemSelectorsIDs } from './testIds';
import type { CommerceProps } from './types';

/** Payments that are not settled. They are listed until the back end has booked or refunded them. */
export function ReviewSection({ isConnected, workflows }: CommerceProps) {
  const tw = useTailwind();
  const { paymentsToReview, order, action } = workflows;
  if (paymentsToReview.length === 0) return null;
  const resumable = new Set(paymentsToReview.filter(isOpen).map(({ orderId }) => orderId));
  return (
    <CollapsibleSection
      label={strings('ecosystem.review.title')}
      value={String(paymentsToReview.length)}
      isInitiallyExpanded
      testID={EcosystemSelectorsIDs.REVIEW}
    >
      <View style={tw('gap-6')}>
        {paymentsToReview.map((payment) => (
          <View key={payment.txHash} style={tw('gap-1')}>
            <Text>{describe(payment)}</Text>
            <CopyRow label={strings('ecosystem.hash')} text={payment.txHash} />
            <CopyRow label={strings('ecosystem.order.id')} text={payment.orderId} />
          </View>
        ))}
        {order
          ? null
          : [...resumable].map((orderId) => (
              <Button
                key={orderId}
                size={ButtonSize.Lg}
                variant={ButtonVariant.Secondary}
                isFullWidth
                isDisabled={!isConnected || action !== undefined}
                onPress={() => workflows.resumeOrder(orderId)}
                testID={`${EcosystemSelectorsIDs.REVIEW}-${orderId}`}
              >
                {strings('ecosystem.review.resume')}
              </Button>
            ))}
      </View>
    </CollapsibleSection>
  );
}

const isOpen = ({ status }: VornPaymentToReview) => status !== undefined && !isFinalVornStatus(status);

function describe(payment: VornPaymentToReview): string {
  const { terms, status } = payment;
  const amount = terms
    ? `${writeAmount(terms.amountRaw, terms.decimals)} ${terms.symbol}`
    : strings('ecosystem.review.payment');
  if (payment.isUnknown) return strings('ecosystem.review.unknown', { amount });
  if (status === undefined) return strings('ecosystem.review.unread', { amount });
  if (payment.isRefused) return strings('ecosystem.review.refused', { amount });
  return strings(isOpen(payment) ? 'ecosystem.review.open' : 'ecosystem.review.ended', { amount });
}
