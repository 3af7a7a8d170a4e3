/*
 * Builds the page that explains a token's rating: verdict, findings, fees, distribution and links.
 * Route params name the token and may carry a rating that is already loaded; useTokenSecurityData
 * validates that one or asks the service by assetId. The icon, texts and tags then derive from the
 * result type, and a section whose data is absent is left out. usePageActions handles leaving and
 * opening links, and reports both to analytics with the same token properties and severity.
 */
import {
  ActionListItem,
  FontWeight,
  Icon,
  IconSize,
  Screen,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { View } from 'react-native';
import { KestlyticsEvents, trackBlockExplorerLinkClicked } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { links } from '~/platform/links';
import { useAnalytics } from '~/util/analytics';
import { createNavigationDetails, useParams } from '~/util/navigation/navUtils';
import { hostnameOf } from '~/util/networks';
import { getFeatureTags, getResultTypeConfig } from './resultTypes';
import { formatCompactSupply, formatFeePercent } from './supply';
import { TokenSecuritySelectorsIDs as ids } from './testIds';
import { useTokenSecurityData } from './useTokenSecurityData';

export type SecurityTrustParams = {
  assetId: string | undefined;
  symbol: string | undefined;
  chainId: string;
  /**
   * Scales the total supply from smallest units. Without it the supply is shown as the service
   * gave it.
   */
  decimals?: number;
  /**
   * Typed unknown because it is parsed against the schema before use. A value that does not parse
   * is ignored and the rating is requested by assetId.
   */
  securityData?: unknown;
  /** Explorer page of the token's contract. */
  explorerUrl?: string;
};

export const createSecurityTrustNavDetails = createNavigationDetails(RouteNames.SECURITY_TRUST);

type CtaType = 'block_explorer' | 'website' | 'social';

/** Explains a token's security rating. */
export function SecurityTrustScreen() {
  const tw = useTailwind();
  // The param securityData stays in `params`, so its name is free for the validated rating below.
  const { assetId, symbol = '', chainId, decimals, explorerUrl, ...params } = useParams<SecurityTrustParams>();
  const { securityData, isLoading, error } = useTokenSecurityData({ assetId, prefetchedData: params.securityData });
  // Used for analytics only. It is 'unknown' while loading, after a failure and for a token
  // without a rating, so these cases look alike in events.
  const severity = securityData?.resultType ?? 'unknown';
  const isStacked = useIsTextEnlarged();
  const { openLink, leave } = usePageActions({ symbol, chainId, severity });
  const { label, icon, iconColor, getSheetDescription } = getResultTypeConfig(securityData?.resultType);
  // Without a rating the fallback object leaves each of these undefined, or empty for features,
  // which hides the sections that depend on them.
  const { fees, features = [], totalSupply, holdersCount, links: issuer } = securityData ?? {};
  // The third argument lifts the limit that the sheet has, so the page lists each matching finding
  // and needs no remaining count.
  const { tags } = getFeatureTags(features, securityData?.resultType, true);

  // The array's order is the order on screen. An entry without a URL gets no row, and the section
  // disappears when no entry has one.
  const pages: { type: CtaType; url: string | undefined }[] = [
    { type: 'block_explorer', url: explorerUrl },
    { type: 'website', url: issuer?.website },
    { type: 'social', url: issuer?.social },
  ];
  // An absent number stays undefined here, because formatCompactSupply would turn it into 'N/A'
  // and the row would show. Zero becomes the text "0", which is truthy, so a token with no holders
  // keeps its row. A supply of 5000000 with 4 decimals is 500 and shows as "500".
  const facts = [
    ['supply', totalSupply === undefined ? undefined : formatCompactSupply(totalSupply, decimals)],
    ['holders', holdersCount === undefined ? undefined : formatCompactSupply(holdersCount)],
  ] as const;

  // The skeleton replaces only the verdict, as the other sections wait for their own data. A
  // failed request changes the text under the label, while the icon and label are those of a token
  // without a rating.
  return (
    <Screen title={strings('security_trust.title')} onBack={leave} testID={ids.PAGE}>
      {isLoading ? (
        <Skeleton height={96} width="100%" />
      ) : (
        <View style={tw('gap-2')} testID={ids.PAGE_VERDICT}>
          <View style={tw('flex-row items-center gap-3')}>
            <Icon name={icon} color={iconColor} size={IconSize.Xl} />
            <Text variant={TextVariant.HeadingMd}>{label}</Text>
          </View>
          <Text color={TextColor.TextAlternative}>
            {error
              ? strings('security_trust.failed')
              : (getSheetDescription?.(symbol) ?? strings('security_trust.no_verdict', { token: symbol }))}
          </Text>
        </View>
      )}
      {tags.length > 0 ? (
        <>
          <SectionHeader title={strings('security_trust.findings')} />
          <View style={tw('gap-3')}>
            {tags.map((tag) => (
              <View key={tag.label} style={tw('flex-row items-center gap-3')}>
                <Icon name={icon} color={iconColor} />
                <Text twClassName="shrink">{tag.label}</Text>
              </View>
            ))}
          </View>
        </>
      ) : null}
      {fees ? (
        <>
          <SectionHeader title={strings('security_trust.fees')} />
          <View style={tw('gap-3', !isStacked && 'flex-row')}>
            <FeeFigure label={strings('security_trust.fee.buy')} value={fees.buy} />
            <FeeFigure label={strings('security_trust.fee.sell')} value={fees.sell} />
            <FeeFigure label={strings('security_trust.fee.transfer')} value={fees.transfer} />
          </View>
        </>
      ) : null}
      {facts.some(([, value]) => value) ? (
        <>
          <SectionHeader title={strings('security_trust.distribution')} />
          <View style={tw('gap-4')}>
            {facts.map(([name, value]) =>
              value ? (
                <View key={name} style={tw('flex-row justify-between gap-4')}>
                  <Text color={TextColor.TextAlternative}>{strings(`security_trust.fact.${name}`)}</Text>
                  <Text fontWeight={FontWeight.Medium}>{value}</Text>
                </View>
              ) : null,
            )}
          </View>
        </>
      ) : null}
      {pages.some(({ url }) => url) ? (
        <>
          <SectionHeader title={strings('security_trust.links')} />
          {pages.map(({ type, url }) =>
            url ? (
              <ActionListItem
                key={type}
                iconName={type === 'block_explorer' ? 'Export' : 'Global'}
                label={strings(type === 'block_explorer' ? 'security_trust.etherscan' : `security_trust.link.${type}`)}
                // The token's issuer chooses this URL, so show its host before it is opened.
                description={hostnameOf(url)}
                onPress={() => openLink(url, type)}
              />
            ) : null,
          )}
        </>
      ) : null}
    </Screen>
  );
}

/**
 * Called on each render, so both actions report the severity known at the latest render, even if
 * the rating arrived after the page opened.
 */
function usePageActions({ symbol, chainId, severity }: { symbol: string; chainId: string; severity: string }) {
  const { goBack } = useNavigation();
  const { trackEvent, createEventBuilder } = useAnalytics();
  // useRef keeps the value of the first render, so later renders do not restart the clock.
  const openedAt = useRef(Date.now());
  const token = { token_symbol: symbol, chain_id: chainId };

  // Reports the press before opening the link, so it is counted even when opening fails.
  function openLink(url: string, ctaType: CtaType, text?: string) {
    const event = createEventBuilder(KestlyticsEvents.SECURITY_PAGE_CTA_CLICKED);
    trackEvent(event.addProperties({ ...token, cta_type: ctaType, severity }).build());
    // An explorer link sends this second event in addition to the general one. The text falls back
    // to the label that the row shows.
    if (ctaType === 'block_explorer') {
      trackBlockExplorerLinkClicked(trackEvent, createEventBuilder, {
        location: 'security_trust_page',
        text: text ?? strings('security_trust.etherscan'),
        url,
      });
    }
    // Nothing awaits this promise, so without the catch a failed opening would be an unhandled
    // rejection. The user gets no message.
    links.open(url).catch(() => undefined);
  }

  // Reports before going back. A page opened at 1000 ms and left at 4500 ms gives time_spent_ms
  // 3500.
  function leave() {
    const event = createEventBuilder(KestlyticsEvents.SECURITY_PAGE_DISMISSED);
    trackEvent(event.addProperties({ ...token, time_spent_ms: Date.now() - openedAt.current, severity }).build());
    goBack();
  }

  return { openLink, leave };
}

function SectionHeader({ title }: { title: string }) {
  return (
    <Text variant={TextVariant.HeadingSm} accessibilityRole="header" twClassName="pb-3 pt-6">
      {title}
    </Text>
  );
}

/**
 * A missing fee shows as a dash and a zero fee as a percentage, so unknown and free stay distinct.
 * Enlarged text drops flex-1, matching the parent, which then stacks the three figures instead of
 * sharing one row between them.
 */
function FeeFigure({ label, value }: { label: string; value: number | undefined }) {
  const tw = useTailwind();
  const isStacked = useIsTextEnlarged();
  return (
    <View style={tw(isStacked ? '' : 'flex-1')}>
      <Text variant={TextVariant.HeadingMd} fontWeight={FontWeight.Bold}>
        {formatFeePercent(value)}
      </Text>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {label}
      </Text>
    </View>
  );
}
