import { Button, ButtonSize, HelpText, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { CollapsibleSection } from '~/components/UI/VornProgramme';
import { getPointDecimals } from '~/core/VornWorkflows';
import { strings } from '~/locales/i18n';
import { AmountField } from './AmountField';
import { EntryProblem } from './EntryProblem';
import { getPayoutStage } from './PositionsSection';
import { ScopeMessage, StatusHeader, writeAmount } from './pieces';
import { readVornEntry } from './readVornEntry';
import { getStatusTone } from './statusTone';
import { EcosystemSelectorsIDs, VornCommerceSelectorsIDs as IDs } from './testIds';
import type { CommerceProps } from './types';
import { useIsOver } from './useIsOver';
import { useMaskHeld } from './useMaskHeld';

/** Converts points to VORN. */
export function PointsSection({ config, isConnected, workflows }: CommerceProps) {
  const tw = useTailwind();
  const maskHeld = useMaskHeld();
  const [text, setText] = useState('');
  const { points, claim, claimQuote, action } = workflows;
  const decimals = getPointDecimals(config);
  const available = points && BigInt(points.available);
  const { raw, problem } = readVornEntry(text, decimals, { most: available });
  const quote = claimQuote && raw !== undefined && claimQuote.pointsAmount === String(raw) ? claimQuote : undefined;
  const isOver = useIsOver(quote && Date.parse(quote.expiresAt));
  const isReady = quote !== undefined && !isOver;
  const isBusy = action === 'quote-claim' || action === 'confirm-claim';
  const unit = strings('ecosystem.points.unit');

  const claimId = claim?.id;
  useEffect(() => {
    if (claimId) setText('');
  }, [claimId]);
  // Private points have their own panel.
  if (config.accountingMode === 'PRIVATE_POINTS') return null;
  return (
    <CollapsibleSection
      label={strings('ecosystem.points.title')}
      value={
        available === undefined
          ? undefined
          : strings('ecosystem.points.to_claim', { amount: maskHeld(writeAmount(available, decimals)) })
      }
      testID={EcosystemSelectorsIDs.POINTS}
    >
      <View style={tw('gap-4')}>
        {claim ? (
          <StatusHeader
            title={strings('ecosystem.points.claim', { amount: writeAmount(claim.vornAmount, config.vornDecimals) })}
            status={claim.status}
            words={strings(`ecosystem.payout.${getPayoutStage(claim.status)}`)}
            tone={getStatusTone(claim.status)}
            isPart
          />
        ) : null}
        <ScopeMessage workflows={workflows} scope="claim" />
        {available === undefined ? (
          <Text color={TextColor.TextAlternative}>{strings('ecosystem.unknown')}</Text>
        ) : available === 0n ? (
          <Text color={TextColor.TextAlternative}>{strings('ecosystem.points.none')}</Text>
        ) : (
          <>
            <AmountField
              label={strings('ecosystem.points.amount')}
              text={text}
              onChange={setText}
              symbol={unit}
              secondary={
                isReady
                  ? strings('ecosystem.points.gives', { amount: writeAmount(quote.vornAmount, config.vornDecimals) })
                  : undefined
              }
              balance={strings('ecosystem.points.to_claim', { amount: writeAmount(available, decimals) })}
              isDisabled={isBusy}
              testID={IDs.CLAIM_AMOUNT}
            />
            {problem ? <EntryProblem problem={problem} symbol={unit} decimals={decimals} /> : null}
            {config.settings.claimsEnabled ? null : <HelpText>{strings('vorn.error.paused')}</HelpText>}
            <Button
              size={ButtonSize.Lg}
              isFullWidth
              isLoading={isBusy}
              isDisabled={
                !isConnected ||
                !config.settings.claimsEnabled ||
                raw === undefined ||
                Boolean(problem) ||
                action !== undefined
              }
              onPress={() => (isReady ? workflows.confirmClaim() : workflows.quoteClaim(text))}
              testID={IDs.CLAIM_BUTTON}
            >
              {isReady
                ? strings('ecosystem.points.submit', { amount: writeAmount(quote.vornAmount, config.vornDecimals) })
                : strings('ecosystem.points.quote')}
            </Button>
          </>
        )}
      </View>
    </CollapsibleSection>
  );
}
