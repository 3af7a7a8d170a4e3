/*
 * Decides what happens after a scan that no particular screen asked for. `actOnScan` takes the
 * first matching entry of `SCAN_ACTIONS`, runs it and tracks the result it returns; with no match
 * it shows an error. The actions return at once, so alerts and links finish after the tracking.
 */
import { BuildConstants } from '~/constants/BuildConstants';
import { handleDeeplink, isLink } from '~/core/DeeplinkManager';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { ScannedData } from '~/navigation/routes';
import { tryPrivateKeyImport } from '~/screens/Accounts';
import { getQRType, ScanResult, trackScan } from '~/screens/QRScanner';
import {
  derivePredefinedRecipientParams,
  handleSendPageNavigation,
  InitSendLocation,
  isOnChainType,
} from '~/screens/Send';
import { selectSelectedAccountGroupInternalAccounts } from '~/selectors/accountTreeController';
import { showAlert } from '~/util/alert';

/** Time for the scanner to close. */
const LINK_DELAY_MS = 500;

type Scan = { data: ScannedData; content?: string; navigation: NavigationReference };

/** A payment link with more than a recipient. */
const REQUEST = /^\s*ethereum:[^?]*\?/i;

/** The actions for codes scanned outside a specific screen, one entry for each kind. The first match is used. */
const SCAN_ACTIONS: { takes(scan: Scan): boolean; act(scan: Scan): ScanResult }[] = [
  { takes: ({ data }) => Boolean(data.private_key), act: offerImport },
  { takes: ({ data }) => Boolean(data.seed), act: () => refuse(strings('wallet.logout_to_import_seed')) },
  { takes: ({ content = '' }) => REQUEST.test(content), act: openAsLink },
  { takes: ({ data }) => Boolean(data.target_address), act: startSend },
  { takes: ({ content = '' }) => isLink(content), act: openAsLink },
];

export function actOnScan(scan: Scan): void {
  // Order matters, as one code can match several entries. `ethereum:0xabc?value=1` is opened as a
  // link even if it also yields a target address, because sending would use only the recipient and
  // chain. Secrets come first, so they never reach the link handler.
  const action = SCAN_ACTIONS.find(({ takes }) => takes(scan));
  const result = action ? action.act(scan) : refuse(strings('qr_scanner.unusable'));
  trackScan(getQRType(scan.content ?? '', undefined, scan.data), result);
}

function startSend({ data, navigation }: Scan): ScanResult {
  const recipient = derivePredefinedRecipientParams(data.target_address ?? '');
  const accounts = selectSelectedAccountGroupInternalAccounts(ReduxService.store.getState());
  // One account in the selected group with one scope of the recipient's chain type is enough. An
  // address that gives no recipient is refused in the same way.
  if (!recipient || !accounts.some(({ scopes }) => scopes.some((scope) => isOnChainType(scope, recipient.chainType)))) {
    return refuse(strings('qr_scanner.other_chain'), ScanResult.ADDRESS_TYPE_NOT_SUPPORTED);
  }
  // The chain named in the code travels with the recipient; it is undefined for a plain address.
  const predefinedRecipient = { ...recipient, requestedChainId: data.chain_id };
  handleSendPageNavigation(navigation.navigate, { location: InitSendLocation.QRScanner, predefinedRecipient });
  return ScanResult.COMPLETED;
}

function offerImport({ data: { private_key = '' }, navigation }: Scan): ScanResult {
  showAlert({
    title: strings('wallet.private_key_detected'),
    message: strings('wallet.do_you_want_to_import_this_account'),
    cancelable: false,
    buttons: [
      { text: strings('wallet.cancel'), style: 'cancel' },
      { text: strings('wallet.yes'), onPress: () => tryPrivateKeyImport(private_key, navigation) },
    ],
  });
  // Showing the alert does not wait for the reply, so this result means that the import was
  // offered, not that a key was added.
  return ScanResult.COMPLETED;
}

// Treated like any other link, so it waits if the wallet has been locked meanwhile.
function openAsLink({ content = '' }: Scan): ScanResult {
  // The tracked result is returned before the link is handled, half a second later.
  setTimeout(() => handleDeeplink(content, BuildConstants.DEEPLINKS.ORIGIN_QR_CODE), LINK_DELAY_MS);
  return ScanResult.DEEPLINK_HANDLED;
}

/**
 * Callers return this directly, so that each refusal both tells the user and gives the tracking a
 * result.
 */
function refuse(message: string, result: ScanResult = ScanResult.UNRECOGNIZED_QR_CODE): ScanResult {
  showAlert({ title: strings('wallet.error'), message });
  return result;
}
