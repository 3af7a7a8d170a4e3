import { UNREADABLE_VERDICT } from '@nembra/api-platform-client';
import { SecurityDataType } from '@nembra/bridge-controller';
import { Icon, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { getFeatureTags, getResultTypeConfig } from '~/components/UI/TokenSecurity';
import { strings } from '~/locales/i18n';
import { selectDestToken } from '~/selectors/bridge';
import { describeUnverifiedToken } from '~/util/assets';
import { useParams } from '~/util/navigation/navUtils';
import { getBridgeTokenSecurityConfig, isNegativeSecurityType, TokenWarningModalMode, TradeStop } from '~/util/swaps';
import { useIsTokenUnlisted } from '../confirm/destTokenListing';
import { selectDestTokenSecurity } from '../confirm/destTokenSecurity';
import { BridgeWarningSheetSelectorsIDs } from '../testIds';
import { WarningSheet } from './WarningSheet';

export function TokenWarningModal() {
  const tw = useTailwind();
  const { mode } = useParams<{ mode?: TokenWarningModalMode }>();
  const { type, features } = useSelector(selectDestTokenSecurity);
  const destToken = useSelector(selectDestToken);
  const { symbol = '', address = '' } = destToken ?? {};
  const isUnlisted = useIsTokenUnlisted(destToken);
  const content: WarningContent = isNegativeSecurityType(type)
    ? getTokenWarningContent(type, symbol)
    : {
        ...getUncheckedContent(symbol),
        ...(isUnlisted && { title: strings('token.unverified'), description: describeUnverifiedToken(address) }),
      };
  const reasons = features.flatMap(({ featureId = '', type: gravity, description }) =>
    isNegativeSecurityType(gravity)
      ? (getFeatureTags([{ featureId }], gravity).tags[0]?.label ?? description ?? [])
      : [],
  );
  const rows = reasons.length > 0 ? [...new Set(reasons)] : [content.fallbackFeatureRowTitle ?? []].flat();
  return (
    <WarningSheet
      title={content.title}
      answers={mode === TokenWarningModalMode.Execution ? TradeStop.TokenWarning : undefined}
      isDanger={content.isMalicious}
      testID={BridgeWarningSheetSelectorsIDs.TOKEN_WARNING}
    >
      <View style={tw('flex-row items-start gap-3')}>
        <Icon name={content.headlineIconName} color={content.headlineIconColor} size="lg" />
        <View style={tw('shrink')}>
          <Text>{content.description}</Text>
        </View>
      </View>
      {rows.map((row) => (
        <View key={row} style={tw('flex-row items-center gap-3')}>
          <Icon name={content.featureIconName} color={content.featureIconColor} size="sm" />
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="shrink">
            {row}
          </Text>
        </View>
      ))}
    </WarningSheet>
  );
}

type WarningContent = Omit<ReturnType<typeof getTokenWarningContent>, 'fallbackFeatureRowTitle'> & {
  fallbackFeatureRowTitle?: string;
};

/** For a token whose security check failed. */
function getUncheckedContent(symbol: string): WarningContent {
  const { icon, iconColor, sheetTitle = '', getSheetDescription } = getResultTypeConfig(UNREADABLE_VERDICT);
  return {
    isMalicious: false,
    headlineIconName: icon,
    headlineIconColor: iconColor,
    featureIconName: icon,
    featureIconColor: iconColor,
    title: sheetTitle,
    description: getSheetDescription?.(symbol) ?? '',
  };
}

export function getTokenWarningContent(type: SecurityDataType | undefined, symbol: string) {
  const isMalicious = type === SecurityDataType.Malicious;
  const { iconName, iconColor } = getBridgeTokenSecurityConfig(type);
  const texts = isMalicious
    ? {
        title: strings('bridge.token_warning_modal_malicious_title'),
        description: strings('bridge.token_warning_modal_malicious_description', { symbol }),
        fallbackFeatureRowTitle: strings('bridge.token_warning_modal_malicious_feature_title'),
      }
    : {
        title: strings('bridge.token_warning_modal_suspicious_title'),
        description: strings('bridge.token_warning_modal_suspicious_description', { symbol }),
        fallbackFeatureRowTitle: strings('bridge.token_warning_modal_suspicious_feature_title'),
      };
  return {
    isMalicious,
    headlineIconName: iconName,
    headlineIconColor: iconColor,
    featureIconName: iconName,
    featureIconColor: iconColor,
    ...texts,
  };
}
