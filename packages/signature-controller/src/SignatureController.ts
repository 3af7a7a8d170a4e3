import type { AddResult } from '@nembra/approval-controller';
import { BaseController, type TraceFunction, traceFallback } from '@nembra/controller-host';
import type { TypedMessageVersion } from '@nembra/keyring-controller';
import {
  ApprovalType,
  areAddressesEqual,
  type Hex,
  isValidHexAddress,
  type Json,
  ORIGIN_NEMBRA,
  rpcErrors,
} from '@nembra/primitives';
import type { DecodePermissionRequest } from '@nembra/vantro-permissions-controller';
import { decodeTypedData } from './decodeTypedData';
import { decodeLeniently, decodeMessage, toMessageBytes } from './personalMessage';
import { findSignInSites, parseSignInMessage } from './signIn';
import { parseTypedData, parseTypedDataFields } from './typedData';
import type {
  MessageParams,
  OriginalRequest,
  SignatureControllerMessenger,
  SignatureControllerState,
  SignatureRequest,
  SigningOptions,
  TypedData,
  TypedSignatureRequest,
} from './types';

export type SignatureControllerOptions = {
  messenger: SignatureControllerMessenger;
  state?: Partial<SignatureControllerState>;
  trace?: TraceFunction;
  /** The URL of the service that predicts the effects of signed typed data. */
  decodingApiUrl?: string;
  /** Called for each request. */
  isDecodeSignatureRequestEnabled?: () => boolean;
};

export const getDefaultSignatureControllerState = (): SignatureControllerState => ({ signatureRequests: {} });

// Requests end with the app, and a message may be private, so nothing is stored.
const metadata = {
  signatureRequests: { persist: false, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true },
};

/** Asks the user before a message is signed. The signature is returned to the caller and not stored. */
export class SignatureController extends BaseController<
  'SignatureController',
  SignatureControllerState,
  SignatureControllerMessenger
> {
  readonly #trace: TraceFunction;
  readonly #decodingApiUrl: string | undefined;
  readonly #isDecodingEnabled: () => boolean;

  constructor({
    messenger,
    state,
    trace = traceFallback,
    decodingApiUrl,
    isDecodeSignatureRequestEnabled = () => false,
  }: SignatureControllerOptions) {
    super({
      name: 'SignatureController',
      metadata,
      messenger,
      state: { ...getDefaultSignatureControllerState(), ...state },
    });
    this.#trace = trace;
    this.#decodingApiUrl = decodingApiUrl;
    this.#isDecodingEnabled = isDecodeSignatureRequestEnabled;
  }

  /** Resolves to the signature of a plain message, or rejects when the user refuses. */
  async newUnsignedPersonalMessage(
    params: MessageParams,
    request: OriginalRequest,
    options: SigningOptions = {},
  ): Promise<string> {
    const { messageParams, ...record } = this.#createRecord(params, request);
    const data = toMessageBytes(params.data);
    const siwe = parseSignInMessage(decodeMessage(data) ?? '');
    const signInSites = findSignInSites(decodeLeniently(data));
    return this.#askAndSign(
      { ...record, type: ApprovalType.PersonalSign, messageParams: { ...messageParams, data, siwe, signInSites } },
      () => this.messenger.call('KeyringController:signPersonalMessage', { from: params.from, data }),
      options,
    );
  }

  /** Like `newUnsignedPersonalMessage`, for typed data as an object or a JSON string. */
  async newUnsignedTypedMessage(
    params: MessageParams,
    request: OriginalRequest,
    version: TypedMessageVersion,
    options: SigningOptions = {},
  ): Promise<string> {
    const { messageParams, ...record } = this.#createRecord(params, request);
    const typed =
      version === 'V1'
        ? { version, messageParams: { ...messageParams, data: parseTypedDataFields(params.data) } }
        : { version, messageParams: { ...messageParams, data: parseTypedData(params.data, record.chainId, version) } };
    const { from, data } = typed.messageParams;
    if (!Array.isArray(data)) this.#refuseOrdersToAccounts(data, record.chainId, messageParams.origin);
    return this.#askAndSign(
      { ...record, ...typed, type: ApprovalType.EthSignTypedData },
      () => this.messenger.call('KeyringController:signTypedMessage', { from, data }, version),
      options,
    );
  }

  /**
   * With such a signature, its holder controls a smart account and everything it owns, permanently. The wallet signs
   * its own elsewhere. Of other requesters only the Moxel that manages spending permissions may ask, and only for a
   * limited one.
   */
  #refuseOrdersToAccounts({ domain, message, primaryType }: TypedData, chainId: Hex, origin = ORIGIN_NEMBRA): void {
    if (origin === ORIGIN_NEMBRA) return;
    if (this.#isOwnAccount(domain.verifyingContract)) {
      throw rpcErrors.invalidParams(
        'External signature requests cannot use internal accounts as the verifying contract.',
      );
    }
    if (primaryType !== 'Delegation' || !this.#isOwnAccount(message.delegator)) return;
    const delegation = message as unknown as DecodePermissionRequest['delegation'];
    try {
      this.messenger.call('VantroPermissionsController:decodePermissionFromPermissionContextForOrigin', {
        origin,
        chainId,
        delegation,
        metadata: { justification: '', origin },
      });
    } catch {
      throw rpcErrors.invalidParams('External signature requests cannot sign delegations for internal accounts.');
    }
  }

  #isOwnAccount(candidate: unknown): boolean {
    const { accounts } = this.messenger.call('AccountsController:getState').internalAccounts;
    return (
      isValidHexAddress(candidate) &&
      Object.values(accounts).some(({ address }) => areAddressesEqual(address, candidate))
    );
  }

  #createRecord({ from, meta, origin, requestId }: MessageParams, request: OriginalRequest) {
    if (!this.#isOwnAccount(from)) {
      throw rpcErrors.invalidParams('The signer is no account of this wallet.');
    }
    const { networkClientId, securityAlertId } = request;
    if (!networkClientId) throw rpcErrors.internal('The request names no network.');
    const { chainId } = this.messenger.call('NetworkController:getNetworkClientById', networkClientId).configuration;
    return {
      id: crypto.randomUUID(),
      chainId,
      networkClientId,
      securityAlertId,
      time: Date.now(),
      messageParams: { from, meta, origin: origin ?? request.origin, requestId: requestId ?? request.id },
    };
  }

  async #askAndSign(
    request: SignatureRequest,
    sign: () => Promise<string>,
    { traceContext: parentContext }: SigningOptions,
  ): Promise<string> {
    const { id } = request;
    this.update(({ signatureRequests }) => ({ signatureRequests: { ...signatureRequests, [id]: request } }));
    this.#log(request, 'proposed');
    const decoding = new AbortController();
    void this.#decode(request, decoding.signal);
    let answer: AddResult | undefined;
    try {
      answer = await this.#requestApproval(request);
      const signature = await this.#trace({ name: 'Sign', parentContext }, sign);
      this.#log(request, 'signed');
      this.messenger.publish('SignatureController:signed', request, signature);
      answer.resultCallbacks?.success();
      return signature;
    } catch (error) {
      this.#log(request, answer ? 'failed' : 'rejected');
      answer?.resultCallbacks?.error(error as Error);
      throw error;
    } finally {
      decoding.abort();
      this.update((state) => {
        delete state.signatureRequests[id];
      });
    }
  }

  /** Requests the decoding of the data. Nothing waits for it, and it does not affect what is signed. */
  async #decode(request: SignatureRequest, signal: AbortSignal): Promise<void> {
    const url = this.#decodingApiUrl;
    if (request.type !== ApprovalType.EthSignTypedData || request.version === 'V1') return;
    if (!url || !this.#isDecodingEnabled()) return;
    const note = (decoding: Pick<TypedSignatureRequest, 'decodingLoading' | 'decodingData'>) =>
      this.update(({ signatureRequests }) => {
        if (signatureRequests[request.id]) Object.assign(signatureRequests[request.id]!, decoding);
      });
    note({ decodingLoading: true });
    note({ decodingLoading: false, decodingData: await decodeTypedData(url, request, signal) });
  }

  #requestApproval({ id, type, messageParams }: SignatureRequest): Promise<AddResult> {
    const { from, meta = {}, origin = ORIGIN_NEMBRA } = messageParams;
    const requestData = { from, origin, meta: meta as Json };
    const approval = { id, origin, type, requestData, expectsResult: true };
    return this.messenger.call('ApprovalController:addRequest', approval, true) as Promise<AddResult>;
  }

  // Users send these logs to support, so they contain neither messages nor signatures.
  #log({ type, messageParams: { origin = ORIGIN_NEMBRA } }: SignatureRequest, stage: string): void {
    this.messenger.call('LoggingController:add', { type: 'EthSignLog', data: { signingMethod: type, stage, origin } });
  }
}
