import { isYoungerThan } from '@nembra/controller-host';
import { deriveMoxelEntropy } from '@nembra/keyring-controller';
import { ContentType, HandlerType } from '@nembra/moxel-utils';
import {
  cleanLabel,
  DIALOG_APPROVAL_TYPES,
  type Hex,
  isClearedRequest,
  isUserRejection,
  type Json,
  providerErrors,
  rpcErrors,
} from '@nembra/primitives';
import { secp256k1 } from '@noble/curves/secp256k1';
import type * as v from 'valibot';
import { Curves } from '../derivationPaths';
import { deriveEntropyNode, type EntropyNode, toHex } from '../deriveEntropyNode';
import { getMnemonicSeed } from '../getMnemonicSeed';
import { isRpcOriginAllowed } from '../isRpcOriginAllowed';
import { validateParams } from '../validateParams';
import { restrictedMethodSchemas as schemas } from './schemas';
import type { MoxelPermissionsMessenger, RestrictedMethodName } from './types';

export type RestrictedCall = {
  /** The calling Moxel; for "wallet_moxel" the origin that is connected to a Moxel. */
  origin: string;
  params: unknown;
  messenger: MoxelPermissionsMessenger;
  getLocale(moxelId: string): string;
};

/**
 * The number of dialogs that a Moxel may show in a minute. The user needs time to reach the settings between two
 * dialogs.
 */
const MOST_CALLS = 10;
const SPAN_MS = 60_000;
const dialogTimes = new Map<string, number[]>();
const notificationTimes = new Map<string, number[]>();
const LONGEST_MESSAGE = 500;
const LARGEST_STATE = 10_000_000;

export const restrictedMethods: Readonly<Record<RestrictedMethodName, (call: RestrictedCall) => unknown>> = {
  async moxel_getBip32Entropy({ params, messenger }): Promise<EntropyNode> {
    const { path, curve, source } = validateParams(schemas.moxel_getBip32Entropy, params);
    return withSeed(messenger, source, (seed) => deriveEntropyNode(seed, { path, curve }));
  },
  async moxel_getBip32PublicKey({ params, messenger }): Promise<Hex> {
    const { path, curve, source, compressed } = validateParams(schemas.moxel_getBip32PublicKey, params);
    const publicKey = await withSeed(messenger, source, (seed) => deriveEntropyNode(seed, { path, curve }).publicKey);
    if (compressed || curve === Curves.Ed25519) return publicKey;
    return toHex(secp256k1.ProjectivePoint.fromHex(publicKey.slice(2)).toRawBytes(false));
  },
  async moxel_getBip44Entropy({ params, messenger }): Promise<EntropyNode & { coinType: number }> {
    const { coinType, source } = validateParams(schemas.moxel_getBip44Entropy, params);
    const path = ['m', "44'", `${coinType}'`];
    const node = await withSeed(messenger, source, (seed) =>
      deriveEntropyNode(seed, { path, curve: Curves.Secp256k1 }),
    );
    return { ...node, coinType };
  },
  async moxel_getEntropy({ origin, params, messenger }): Promise<Hex> {
    const { salt, source } = validateParams(schemas.moxel_getEntropy, params);
    return withSeed(messenger, source, (seed) => {
      const entropy = deriveMoxelEntropy({ seed, moxelId: origin, salt });
      const text = toHex(entropy);
      entropy.fill(0);
      return text;
    });
  },
  moxel_manageAccounts({ origin, params, messenger }) {
    const message = validateParams(schemas.moxel_manageAccounts, params);
    return messenger.call('MoxelAccountService:handleKeyringMoxelMessage', origin, message);
  },
  async moxel_dialog({ origin, params, messenger }) {
    const dialog = validateParams(schemas.moxel_dialog, params);
    await waitForUnlock(messenger);
    // Preinstalled Moxels are not limited: they ask the user to confirm payments, and limit the requests of sites
    // themselves.
    const isOwn = messenger.call('MoxelController:getMoxel', origin)?.preinstalled;
    if (!isOwn) countCall(dialogTimes, origin, 'shown too many dialogs');
    return showDialog(origin, dialog, messenger);
  },
  async moxel_notify({ origin, params, messenger }) {
    const { message, detailedView } = validateParams(schemas.moxel_notify, params);
    const text = cleanLabel(message, LONGEST_MESSAGE);
    if (!text) throw rpcErrors.invalidParams('Invalid params: message: nothing of it can be seen.');
    countCall(notificationTimes, origin, 'sent too many notifications');
    const view = detailedView && {
      title: cleanLabel(detailedView.title),
      interfaceId: await messenger.call(
        'MoxelInterfaceController:createInterface',
        origin,
        detailedView.content,
        undefined,
        ContentType.Notification,
      ),
    };
    await messenger.call('NotificationServicesController:updateNembraNotificationsList', {
      type: 'moxel',
      readDate: null,
      data: { message: text, origin, ...(view && { detailedView: view }) },
    });
    return null;
  },
  async moxel_manageState({ origin, params, messenger }): Promise<Json> {
    const request = validateParams(schemas.moxel_manageState, params);
    const { encrypted } = request;
    switch (request.operation) {
      case 'get':
        return messenger.call('MoxelController:getMoxelState', origin, encrypted);
      case 'clear':
        await messenger.call('MoxelController:clearMoxelState', origin, encrypted);
        return null;
      case 'update':
        if (JSON.stringify(request.newState).length > LARGEST_STATE) {
          throw rpcErrors.invalidParams('Invalid params: newState: the state may not be larger than 10 MB.');
        }
        await messenger.call('MoxelController:updateMoxelState', origin, request.newState, encrypted, request.isUrgent);
        return null;
    }
  },
  moxel_getLocale: ({ origin, getLocale }) => getLocale(origin),
  async wallet_moxel({ origin, params, messenger }) {
    const { moxelId, request } = validateParams(schemas.wallet_moxel, params);
    const { initialPermissions } = messenger.call('MoxelController:getMoxel', moxelId) ?? {};
    if (!isRpcOriginAllowed(initialPermissions, origin)) {
      throw providerErrors.unauthorized(`The Moxel "${moxelId}" does not answer "${origin}".`);
    }
    return messenger.call('MoxelController:handleRequest', {
      moxelId,
      origin,
      handler: HandlerType.OnRpcRequest,
      request: { method: request.method, params: request.params },
    });
  },
};

function countCall(calls: Map<string, number[]>, moxelId: string, excess: string): void {
  const now = Date.now();
  const times = (calls.get(moxelId) ?? []).filter((time) => isYoungerThan(SPAN_MS, time, now));
  if (times.length >= MOST_CALLS) throw rpcErrors.limitExceeded(`The Moxel has ${excess}.`);
  calls.set(moxelId, [...times, now]);
}

type Dialog = v.InferOutput<typeof schemas.moxel_dialog>;

async function showDialog(moxelId: string, dialog: Dialog, messenger: MoxelPermissionsMessenger): Promise<Json> {
  const { type = 'default' } = dialog;
  let id: string;
  if ('id' in dialog) {
    id = dialog.id;
    messenger.call('MoxelInterfaceController:getInterface', moxelId, id);
  } else {
    const { content, context } = dialog;
    id = await messenger.call(
      'MoxelInterfaceController:createInterface',
      moxelId,
      content,
      context,
      ContentType.Dialog,
    );
  }
  messenger.call('MoxelInterfaceController:setInterfaceDisplayed', moxelId, id);
  try {
    const answer = (await messenger.call(
      'ApprovalController:addRequest',
      { id, origin: moxelId, type: DIALOG_APPROVAL_TYPES[type], requestData: { id } },
      true,
    )) as Json | undefined;
    if (type === 'confirmation') return answer !== false;
    return type === 'alert' ? null : (answer ?? null);
  } catch (error) {
    // Closing a dialog counts as an answer. A dialog that was removed has none.
    if (!isUserRejection(error) || isClearedRequest(error)) throw error;
    return type === 'confirmation' ? false : null;
  }
}

/** Derives nothing while the wallet is locked, and returns no derived key if it is locked meanwhile. */
async function withSeed<Result>(
  messenger: MoxelPermissionsMessenger,
  source: string | undefined,
  derive: (seed: Uint8Array) => Result,
): Promise<Result> {
  await waitForUnlock(messenger);
  const seed = await getMnemonicSeed(messenger, source);
  try {
    if (!isUnlocked(messenger)) throw rpcErrors.resourceUnavailable('The wallet is locked.');
    return derive(seed);
  } finally {
    seed.fill(0);
  }
}

const isUnlocked = (messenger: MoxelPermissionsMessenger) => messenger.call('KeyringController:getState').isUnlocked;

async function waitForUnlock(messenger: MoxelPermissionsMessenger): Promise<void> {
  if (isUnlocked(messenger)) return;
  await new Promise<void>((resolve) => {
    messenger.subscribeOnceIf(
      'KeyringController:unlock',
      () => resolve(),
      () => true,
    );
  });
}
