/*
 * Shows a pending permission request in a bottom sheet and lets the user adjust, accept or reject
 * it. `AccountConnect` owns the life of the request: it watches the pending approvals and closes
 * the sheet once the request is gone from them, whoever settled it. `ConnectSheet` draws the
 * request with the verdict on the site, and gets the selection and the accepting from
 * `useConnectRequest`. Its buttons for accepting and rejecting only settle the request and leave
 * the closing to that watch.
 */
import {
  AvatarFavicon,
  BannerAlert,
  BottomSheet,
  type BottomSheetRef,
  Button,
  ButtonRow,
  toast,
  useTailwind,
} from '@nembra/design-system';
import type { PermissionsRequest } from '@nembra/permission-controller';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { useSelector } from 'react-redux';
import { PermissionsSummary, SiteHeading } from '~/components/UI/PermissionsSummary';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { OriginTag, useHold } from '~/screens/Confirmations';
import { selectPendingApprovals } from '~/selectors/approvalController';
import type { RootState } from '~/store/types';
import { isPairingTopic } from '~/util/isUUID';
import { useParams } from '~/util/navigation/navUtils';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { isUnverifiableOrigin } from '~/util/origins';
import { AccountsSelector } from './AccountsSelector';
import { MaliciousWarning } from './MaliciousWarning';
import { NetworkConnectMultiSelector } from './NetworkConnectMultiSelector';
import { SiteVerdictBanner } from './SiteVerdictBanner';
import { ConnectAccountBottomSheetSelectorsIDs as ids } from './testIds';
import { useConnectRequest } from './useConnectRequest';
import { useSite } from './useSite';
import { useSiteVerdict } from './useSiteVerdict';

/** A site's request to see accounts and use networks. The sheet closes with the request. */
export function AccountConnect() {
  const { id } = useParams<RouteParams[typeof RouteNames.SHEET.ACCOUNT_CONNECT]>().hostInfo.metadata;
  const closeScreen = useCloseScreen();
  const sheet = useRef<BottomSheetRef>(null);
  // Becomes undefined once the request is no longer among the pending approvals, which is the
  // signal to close.
  const pending = useSelector((state: RootState) => selectPendingApprovals(state)?.[id]);
  // Kept in state, because it stays visible while the sheet closes.
  const [request] = useState(pending?.requestData as PermissionsRequest | undefined);
  const isOver = !pending;
  // Also runs for a request that is already settled, since closing the sheet after an accept calls
  // it too; `ignoreMissing` is there for that case.
  const reject = () => Engine.rejectPendingApproval(id, undefined, { ignoreMissing: true });

  // Without a request no sheet was drawn and no `onClose` would follow, so the screen has to be
  // closed directly. Otherwise the sheet closes first and its `onClose` closes the screen.
  const leave = useEffectEvent(() => (request ? sheet.current?.onCloseBottomSheet() : closeScreen()));
  useEffect(() => {
    // Runs on mount as well, which handles a request that was gone before the screen opened.
    if (isOver) leave();
  }, [isOver]);

  return request ? (
    <ConnectSheet
      sheetRef={sheet}
      request={request}
      onReject={reject}
      onClose={() => {
        // Dismissing the sheet while the request is still pending has to count as a refusal, or
        // the request would stay open without a screen to answer it.
        reject();
        closeScreen();
      }}
    />
  ) : null;
}

/**
 * Tells which editor lies over the sheet; `SingleConnect` means none. The sheet stays mounted
 * below, so its state survives the editing.
 */
const Screens = {
  SingleConnect: 'SingleConnect',
  MultiConnectSelector: 'MultiConnectSelector',
  MultiConnectNetworkSelector: 'MultiConnectNetworkSelector',
} as const;
type AccountConnectScreens = (typeof Screens)[keyof typeof Screens];

type ConnectSheetProps = {
  sheetRef: React.RefObject<BottomSheetRef | null>;
  request: PermissionsRequest;
  /**
   * Settles the request but does not close anything itself, whereas `onClose` is what the sheet
   * calls on closing.
   */
  onReject: () => void;
  onClose: () => void;
};

function ConnectSheet({ sheetRef, request, onReject, onClose }: ConnectSheetProps) {
  const tw = useTailwind();
  const { origin } = request.metadata;
  const site = useSite(origin);
  const isRemote = isUnverifiableOrigin(origin);
  // The origin of a remote app cannot be verified, so the verdict is looked up by the site's name
  // instead.
  const verdict = useSiteVerdict(isRemote ? site.name : origin);
  // Lasts as long as the sheet is mounted. Going on past the warning only reveals the normal
  // request, which still shows the verdict banner and needs its own press on the connect button.
  const [hasReadWarning, setHasReadWarning] = useState(false);
  const [screen, setScreen] = useState<AccountConnectScreens>(Screens.SingleConnect);
  const connection = useConnectRequest(request);
  // If `addedNetworks` is set, the sheet shows just those networks without edit buttons, asks to
  // allow instead of to connect, and leaves out the notice about having nothing to connect.
  const { accounts, networks, addedNetworks, selection, setSelection, isEmpty, isLoading, hasFailed } = connection;
  // `checking` and `harmless` give the same second argument, so going from one to the other does
  // not change what the hold is given. Going from `checking` to `dangerous` does.
  const isHeld = useHold(undefined, verdict === 'checking' || verdict === 'harmless' ? '' : verdict);
  // Both editors get this as `onClose`. Their `onConfirm` replaces one list of the selection and
  // copies the other, so choosing networks does not undo the chosen accounts.
  const showSummary = () => setScreen(Screens.SingleConnect);

  const accept = async () => {
    // A false result ends here without a toast. The sheet is not closed from here, so it stays
    // open as long as the request is pending.
    if (!(await connection.accept())) return;
    // WalletConnect itself reports a new connection once it is established.
    if (isPairingTopic(origin) && !request.metadata.isIncremental) return;
    const startAccessory = <AvatarFavicon name={site.name} src={site.icon} size="sm" />;
    // An incremental request changes an existing connection, so its toast speaks of updated
    // permissions; a first connection names the site.
    const title = request.metadata.isIncremental
      ? strings('toast.permissions_updated')
      : strings('notifications.wc_connected_title', { title: site.name });
    toast({ title, startAccessory });
  };

  return (
    <View style={tw('flex-1')}>
      <BottomSheet
        ref={sheetRef}
        onClose={onClose}
        accessibilityLabel={strings('permissions.connection_request')}
        testID={ids.CONTAINER}
      >
        {verdict === 'dangerous' && !hasReadWarning ? (
          <MaliciousWarning site={site.name} onClose={onReject} onConnectAnyway={() => setHasReadWarning(true)} />
        ) : (
          <>
            <ScrollView contentContainerStyle={tw('gap-2 px-6 pt-4')}>
              <SiteHeading
                {...site}
                sentence={strings(addedNetworks ? 'permissions.wants_network' : 'permissions.wants_to_connect')}
                tag={<OriginTag origin={origin} />}
              />
              {isRemote ? <BannerAlert severity="warning" description={strings('remote_apps.check_name')} /> : null}
              <SiteVerdictBanner verdict={verdict} />
              {addedNetworks ? (
                <PermissionsSummary isNetworkSwitch accounts={[]} networkAvatars={addedNetworks} />
              ) : (
                <PermissionsSummary
                  accounts={accounts}
                  networkAvatars={networks}
                  onEditAccounts={() => setScreen(Screens.MultiConnectSelector)}
                  onEditNetworks={() => setScreen(Screens.MultiConnectNetworkSelector)}
                />
              )}
              {isEmpty && !addedNetworks ? (
                <BannerAlert severity="warning" description={strings('permissions.nothing_to_connect')} />
              ) : null}
              {hasFailed ? <BannerAlert severity="danger" description={strings('permissions.connect_failed')} /> : null}
            </ScrollView>
            <View style={tw('px-6 pt-4')}>
              <ButtonRow>
                <Button variant="secondary" isFullWidth onPress={onReject} testID={ids.CANCEL_BUTTON}>
                  {strings('permissions.cancel')}
                </Button>
                <Button
                  isFullWidth
                  isDisabled={isHeld || isEmpty || verdict === 'checking'}
                  isLoading={isLoading}
                  onPress={accept}
                  testID={ids.CONNECT_BUTTON}
                >
                  {strings(addedNetworks ? 'permissions.allow' : 'accounts.connect')}
                </Button>
              </ButtonRow>
            </View>
          </>
        )}
      </BottomSheet>
      {screen === Screens.MultiConnectSelector ? (
        <AccountsSelector
          selectedIds={selection.groupIds}
          onConfirm={(groupIds) => setSelection({ ...selection, groupIds })}
          onClose={showSummary}
        />
      ) : null}
      {screen === Screens.MultiConnectNetworkSelector ? (
        <NetworkConnectMultiSelector
          selectedIds={selection.chainIds}
          onConfirm={(chainIds) => setSelection({ ...selection, chainIds })}
          onClose={showSummary}
        />
      ) : null}
    </View>
  );
}
