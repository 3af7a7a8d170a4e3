import {
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  KeyValueRow,
  SectionDivider,
  Text,
  TextButton,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import type { VornTeamTier } from '@nembra/vorn-protocol';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { UNKNOWN_AMOUNT, useMaskHeld, writeAmount } from '~/components/UI/VornCommerce';
import { CommunityRuler, useVornTeam, type VornPageContext } from '~/components/UI/VornProgramme';
import { locale, strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { YieldViewTestIds as IDs } from './testIds';
import { formatVornPromotionRate } from './yieldValues';

/** The level of the wallet's community, and its progress to the next one. */
export function PromotionSection(context: VornPageContext) {
  const tw = useTailwind();
  const maskHeld = useMaskHeld();
  const { navigate } = useNavigation<{ navigate(name: string): void }>();
  const [isExpanded, setIsExpanded] = useState(false);
  const { data: team, progress } = useVornTeam(context);
  const write = (raw: string | undefined) =>
    raw === undefined ? UNKNOWN_AMOUNT : `${maskHeld(writeAmount(raw, context.config.usdtDecimals))} USDT`;
  // Without an answer it is unknown whether the community has a level.
  const title = strings(team && !progress.level ? 'yield.promotion.no_level' : 'yield.promotion.level', {
    level: progress.level ?? UNKNOWN_AMOUNT,
  });
  return (
    <View style={tw('gap-4')} testID={IDs.PROMOTION_RULES}>
      <SectionDivider />
      <View style={tw('flex-row flex-wrap items-center justify-between gap-x-4')}>
        <Touchable
          accessibilityRole="button"
          aria-expanded={isExpanded}
          onPress={() => setIsExpanded(!isExpanded)}
          pressedStyle={tw('opacity-50')}
          testID={IDs.PROMOTION_TOGGLE}
          style={tw('min-h-11 shrink flex-row items-center gap-2')}
        >
          <Text variant={TextVariant.SectionHeading} style={{ flexShrink: 1 }}>
            {title}
          </Text>
          <Icon name={isExpanded ? 'ArrowUp' : 'ArrowDown'} size={IconSize.Md} color={IconColor.IconAlternative} />
        </Touchable>
        <TextButton onPress={() => navigate(RouteNames.VORN_PROMOTION)} testID={IDs.PROMOTION_LEVELS_LINK}>
          {strings('yield.promotion.all_levels')}
        </TextButton>
      </View>
      <View testID={IDs.PROMOTION_COMPACT}>
        <CommunityRuler
          progress={progress}
          volume={write(team?.communityUsdtRaw)}
          volumeTestID={IDs.PROMOTION_COMMUNITY}
        />
      </View>
      {isExpanded ? (
        <View testID={IDs.PROMOTION_SUMMARY}>
          <KeyValueRow
            keyLabel={strings('yield.promotion.direct_volume')}
            value={write(team?.directUsdtRaw)}
            testID={IDs.PROMOTION_DIRECT_VOLUME}
          />
          <PromotionLevels tiers={context.config.teamRules.teamTiers} current={progress.level} />
        </View>
      ) : null}
    </View>
  );
}

/** All levels, with the volume that each requires and the share that it gives. */
export function PromotionLevels({ tiers, current }: { tiers: readonly VornTeamTier[]; current?: string }) {
  const tw = useTailwind();
  return tiers.map(({ level, threshold, rateNumerator, rateDenominator }) => (
    <View key={level} style={tw('min-h-14 flex-row items-center gap-4')} testID={IDs.PROMOTION_LEVEL(level)}>
      <Text fontWeight={level === current ? FontWeight.Medium : undefined} style={{ minWidth: 40 }}>
        {level}
      </Text>
      <Text style={{ flex: 1 }} testID={IDs.PROMOTION_TEAM(level)}>
        {threshold
          ? strings('yield.promotion.from', { amount: formatTokenQuantity(threshold, locale, 0) })
          : UNKNOWN_AMOUNT}
      </Text>
      <Text fontWeight={FontWeight.Medium} testID={IDs.PROMOTION_PURCHASE(level)}>
        {formatVornPromotionRate(rateNumerator, rateDenominator)}
      </Text>
    </View>
  ));
}
