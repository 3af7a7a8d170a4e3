/*
 * Asks whether an app that reconnects may go on with the account it was given. The account, its
 * group and the code options are worked out from the `app` prop and the store, and the two buttons
 * answer through `onConfirm` or `onCancel`. After a scanned code the user first picks one of
 * several codes, and a wrong pick counts as a cancel. A phishing check runs alongside and can add
 * a warning banner, while `useConnectEvents` reports the start and the outcome to analytics.
 */
import { getEthAccounts } from '@nembra/caip25';
import { AvatarAccount, Button, ButtonRow, ListItem, Text, useTailwind } from '@nembra/design-system';
import { isSameAddress, renderShortAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { useSelector } from 'react-redux';
import { SiteHeading } from '~/components/UI/PermissionsSummary';
import { BuildConstants } from '~/constants/BuildConstants';
import { KestlyticsEvents, SourceType } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { sortAddressesByLastSelected } from '~/core/Permissions';
import { describeClaim } from '~/core/RemoteConnections';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { getAvatarAccountVariant } from '~/screens/Accounts';
import { OriginTag, type ReconnectingApp, useHold } from '~/screens/Confirmations';
import {
  selectAccountGroupWithInternalAccounts,
  selectSelectedAccountGroupEvmInternalAccount,
} from '~/selectors/accountTreeController';
import { selectEvmChainId } from '~/selectors/networkController';
import { selectAvatarAccountType } from '~/selectors/settings';
import { getAddressAccountType } from '~/util/address';
import { useAnalytics } from '~/util/analytics';
import { getDecimalChainId } from '~/util/networks';
import { getPhishingTestResultAsync } from '~/util/phishingDetection';
import { shuffle } from '~/util/shuffle';
import { getHostFromUrl } from '~/util/urls';
import { SiteVerdictBanner } from './SiteVerdictBanner';
import { AccountApprovalSelectorsIDs, ConnectAccountBottomSheetSelectorsIDs as ids } from './testIds';
import { usePermittedValue } from './usePermittedValue';

type Props = { currentPageInformation: ReconnectingApp; onConfirm: () => void; onCancel: () => void };

/**
 * Lets an app continue with its account. After scanning a code, the user confirms that both sides show the same app.
 */
export function AccountApproval({ currentPageInformation: app, onConfirm, onCancel }: Props) {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference>();
  const url = /^[a-z][\w+.-]*:/i.test(app.url) ? app.url : `https://${app.url}`;
  const selected = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address ?? '';
  // The selected account may have changed, but the app only sees the one that it was given.
  const [given] = sortAddressesByLastSelected(getEthAccounts(usePermittedValue(app.channelId ?? '')));
  // Falls back to the selected address if the app has no permitted account, and to an empty string
  // if none is selected either.
  const address = given ?? selected;
  // Finds the account group that owns the address. If no group does, this is undefined and the
  // list item has no title.
  const group = useSelector(selectAccountGroupWithInternalAccounts).find(({ accounts }) =>
    accounts.some((account) => isSameAddress(account.address, address)),
  );
  const avatarVariant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  const track = useConnectEvents(app, selected);
  // All three are needed: a scanned code alone does not bring up the question if the app is not
  // reconnecting or has no `apiVersion`.
  const hasCode = Boolean(app.origin === BuildConstants.DEEPLINKS.ORIGIN_QR_CODE && app.reconnect && app.apiVersion);
  // The first entry of `otps` is the right answer, so the options are shuffled: for [42, 17, 88]
  // the buttons may read 88, 42, 17. The state initializer runs once, which keeps the buttons in
  // place across renders.
  const [codes] = useState(() => shuffle(app.otps ?? []));
  // Undefined until a code is picked. If there is a code question, the connect button stays
  // disabled until then.
  const [choice, setChoice] = useState<string | number>();
  const isFlagged = useAsyncResult(() => isKnownTrap(url), [url]).value === true;
  const isHeld = useHold();

  // An effect event sees the latest `track` without being a dependency. `track` is a new function
  // on each render, so listing it would report the start again and again.
  const trackStart = useEffectEvent(() => track('CONNECT_REQUEST_STARTED'));
  useEffect(() => trackStart(), []);

  function confirm(): void {
    // Compares with the unshuffled list. For [42, 17, 88], picking 42 goes on to `onConfirm`,
    // while picking 17 cancels the request, reports the failure and opens the feedback sheet.
    if (hasCode && choice !== app.otps?.[0]) {
      onCancel();
      track('CONNECT_REQUEST_OTPFAILURE');
      navigation.navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: RouteNames.SHEET.SDK_FEEDBACK } as never);
      return;
    }
    onConfirm();
    track('CONNECT_REQUEST_COMPLETED');
  }

  return (
    <>
      <ScrollView contentContainerStyle={tw('gap-2 px-6 pt-4')}>
        <SiteHeading
          name={describeClaim({ name: app.title, url }) || strings('confirm.origin.external_app')}
          sentence={strings('permissions.wants_to_reconnect')}
          tag={<OriginTag origin={url} isUnverified />}
        />
        {isFlagged ? <SiteVerdictBanner verdict="dangerous" /> : null}
        <ListItem
          avatar={<AvatarAccount address={address} variant={avatarVariant} size="lg" />}
          title={group?.metadata.name}
          description={renderShortAddress(address)}
        />
        {hasCode ? (
          <View style={tw('gap-3 pb-4')}>
            <Text>{strings('permissions.code_question')}</Text>
            <ButtonRow>
              {codes.map((code, index) => (
                <Button
                  key={code}
                  variant={code === choice ? 'primary' : 'secondary'}
                  isFullWidth
                  onPress={() => setChoice(code)}
                  testID={AccountApprovalSelectorsIDs.getOtpOption(index)}
                >
                  {String(code)}
                </Button>
              ))}
            </ButtonRow>
          </View>
        ) : null}
      </ScrollView>
      <View style={tw('px-6 pt-4')}>
        <ButtonRow>
          <Button
            variant="secondary"
            isFullWidth
            onPress={() => {
              track('CONNECT_REQUEST_CANCELLED');
              onCancel();
            }}
            testID={ids.CANCEL_BUTTON}
          >
            {strings('permissions.cancel')}
          </Button>
          <Button
            isFullWidth
            isDisabled={isHeld || (hasCode && choice === undefined)}
            onPress={confirm}
            testID={ids.CONNECT_BUTTON}
          >
            {strings('accounts.connect')}
          </Button>
        </ButtonRow>
      </View>
    </>
  );
}

async function isKnownTrap(url: string): Promise<boolean> {
  const { PhishingController } = EngineHolder.context;
  // The first check and the update of the controller run side by side. Both must finish before
  // `testOrigin` is asked, so that it works on the updated state. If either one rejects, the whole
  // function rejects.
  const [{ result }] = await Promise.all([getPhishingTestResultAsync(url), PhishingController.maybeUpdateState()]);
  return result || PhishingController.testOrigin(url);
}

/**
 * Limits `track` to the event keys that start with `CONNECT_REQUEST_`, so a misspelt name fails to
 * compile.
 */
type ConnectEvent = Extract<keyof typeof KestlyticsEvents, `CONNECT_REQUEST_${string}`>;

function useConnectEvents({ url, analytics }: ReconnectingApp, address: string): (event: ConnectEvent) => void {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const chainId = useSelector(selectEvmChainId);
  const accountCount = useSelector(selectAccountGroupWithInternalAccounts).length;
  // Used if `analytics` has no non-empty source. `{ source: undefined }` still has the key and
  // gives `DAPP_DEEPLINK_URL`; an object without the key, or no `analytics`, gives `SDK`.
  const fallback = analytics && 'source' in analytics ? SourceType.DAPP_DEEPLINK_URL : SourceType.SDK;
  // The order of the properties matters: `analytics` may override those above it, and `source`
  // follows it so that an empty source is replaced by the fallback.
  return (event) =>
    trackEvent(
      createEventBuilder(KestlyticsEvents[event])
        .addProperties({
          account_type: address ? getAddressAccountType(address) : null,
          dapp_host_name: getHostFromUrl(url) ?? 'N/A',
          chain_id: getDecimalChainId(chainId),
          number_of_accounts: accountCount,
          number_of_accounts_connected: 1,
          ...analytics,
          source: analytics?.source || fallback,
        })
        .build(),
    );
}
