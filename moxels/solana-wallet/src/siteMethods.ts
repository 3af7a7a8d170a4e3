/*
 * Turns a site's calls into requests that the wallet can show and then carry out. A transaction is
 * first read into a plan, and the request keeps the site's text so that the plan can be made anew.
 * Plain messages and sign-ins meet in one function, which turns away bytes that decode as a
 * transaction and otherwise offers a closure over those same bytes. Nothing is signed until that
 * closure receives a key.
 */
import { type Chain, Refusal, type SiteCall, type SiteRequest } from '@nembra/chain-moxel';
import { SolMethod } from '@nembra/keyring-records';
import type { Json } from '@nembra/primitives';
import { ed25519 } from '@noble/curves/ed25519';
import { utf8ToBytes } from '@noble/hashes/utils';
import { getCompiledTransactionMessageDecoder } from '@solana/kit';
import { say } from './texts';
import { fromBase64, toBase64 } from './tokenAccounts';
import { encodeBase58 } from './transactions';

/**
 * The site chooses these values, so each is unknown until a `typeof` check or a conversion to
 * text.
 */
type Params = { transaction?: unknown; message?: unknown; [field: string]: unknown };

/** The methods of the Solana wallet standard for sites. Bytes are Base64, signatures are Base58. */
export function createSiteMethods(readTransaction: Chain['readTransaction']): Chain['siteMethods'] {
  const onTransaction =
    (isSent: boolean) =>
    async ({ account, params }: SiteCall): Promise<SiteRequest> => {
      const { transaction } = params as Params;
      if (typeof transaction !== 'string') throw new Error('Expected a transaction in Base64');
      const plan = await readTransaction(transaction, account);
      // A sent transaction is answered with its id, which on Solana is its first signature. One
      // that is only signed goes back as a whole, for the site to send.
      const answer = isSent
        ? ({ id }: { id: string }): Json => ({ signature: id })
        : ({ text }: { text: string }): Json => ({ signedTransaction: text });
      return { kind: 'transaction', plan, isSent, answer, readAgain: () => readTransaction(transaction, account) };
    };
  return {
    [SolMethod.SignAndSendTransaction]: onTransaction(true),
    [SolMethod.SendAndConfirmTransaction]: onTransaction(true),
    [SolMethod.SignTransaction]: onTransaction(false),
    async [SolMethod.SignMessage]({ params }) {
      const { message } = params as Params;
      if (typeof message !== 'string') throw new Error('Expected a message in Base64');
      return signBytes(fromBase64(message));
    },
    async [SolMethod.SignIn]({ account, origin, params }) {
      return signBytes(utf8ToBytes(writeSignIn(account.address, origin, params as Params)));
    },
  };
}

function signBytes(bytes: Uint8Array): SiteRequest {
  if (isTransactionMessage(bytes)) throw new Refusal('invalid', say('notAMessage'));
  return {
    kind: 'message',
    text: readText(bytes),
    // The signed bytes go back with the signature, so that the site can verify it against exactly
    // what was signed.
    sign: (key) => ({
      signature: encodeBase58(ed25519.sign(bytes, key)),
      signedMessage: toBase64(bytes),
      signatureType: 'ed25519',
    }),
  };
}

/** A signature of such a message would be valid for the transaction. */
function isTransactionMessage(bytes: Uint8Array): boolean {
  try {
    const { staticAccounts, header } = getCompiledTransactionMessageDecoder().decode(bytes);
    // Other bytes can happen to decode as well, so the header has to make sense: at least one
    // signer, the payer, and no more signers than listed accounts. With 2 signers and 1 account,
    // the bytes count as an ordinary message.
    return header.numSignerAccounts > 0 && staticAccounts.length >= header.numSignerAccounts;
  } catch {
    return false;
  }
}

function readText(bytes: Uint8Array): string {
  try {
    // Without `fatal`, invalid bytes would silently become replacement characters. Here they throw
    // and are shown as hex instead: the bytes 255 and 1 give "0xff01".
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return `0x${Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')}`;
  }
}

/**
 * The order here is the order of the lines in the message.
 */
const FIELDS = [
  ['uri', 'URI'],
  ['version', 'Version'],
  ['chainId', 'Chain ID'],
  ['nonce', 'Nonce'],
  ['issuedAt', 'Issued At'],
  ['expirationTime', 'Expiration Time'],
  ['notBefore', 'Not Before'],
  ['requestId', 'Request ID'],
] as const;

/** The standard sign-in message for a site. Like any other message, it is refused when it names another site. */
function writeSignIn(address: string, origin: string, params: Params): string {
  const host = URL.canParse(origin) ? new URL(origin).host : origin;
  const { domain = host, statement, resources } = params;
  // Only strings are written: a `chainId` given as the number 1 leaves no line.
  const fields = FIELDS.flatMap(([name, label]) =>
    typeof params[name] === 'string' ? `${label}: ${cleanLine(params[name])}` : [],
  );
  const listed = Array.isArray(resources) ? ['Resources:', ...resources.map((one) => `- ${cleanLine(`${one}`)}`)] : [];
  return [
    `${cleanLine(`${domain}`)} wants you to sign in with your Solana account:`,
    address,
    ...(typeof statement === 'string' ? ['', cleanLine(statement)] : []),
    ...(fields.length + listed.length > 0 ? ['', ...fields, ...listed] : []),
  ].join('\n');
}

/** Removes line breaks, with which one field could add another. */
const cleanLine = (text: string) => text.replace(/[\r\n]+/g, ' ');
