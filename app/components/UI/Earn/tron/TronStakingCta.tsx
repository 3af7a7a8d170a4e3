import { Button, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { formatPercent } from '~/util/earn';
import type { EarnToken } from '../earnTokens/types';
import { useStakePress } from '../staking/StakeButton';
import { TronStakingCtaTestIds } from '../testIds';

/** Offers to stake TRX to whoever has staked none. */
export function TronStakingCta({ trx }: { trx: EarnToken }) {
  const tw = useTailwind();
  const { press, isOpening } = useStakePress(trx);
  const { apr } = trx.experience;
  if (apr === undefined) return null;
  return (
    <View style={tw('gap-3')} testID={TronStakingCtaTestIds.CONTAINER}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings('stake.tron.cta', { rate: formatPercent(apr) })}
      </Text>
      <Button
        isFullWidth
        variant="secondary"
        isLoading={isOpening}
        onPress={press}
        testID={TronStakingCtaTestIds.EARN_BUTTON}
      >
        {strings('stake.stake')}
      </Button>
    </View>
  );
}
