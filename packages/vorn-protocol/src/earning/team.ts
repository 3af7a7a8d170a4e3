import { areAddressesEqual, type Hex, readAmount, withoutUndefined } from '@nembra/primitives';
import {
  fieldsOf,
  isAbsent,
  requireVornAddress,
  requireVornBoolean,
  requireVornDecimals,
  requireVornLabel,
  requireVornObject,
} from '../fields';
import { invalidVornField, VornApiError } from '../VornApiError';

export type VornDirectReferral = {
  wallet: Hex;
  /** The purchases of the referred wallet itself. */
  principalUsdtRaw?: string;
  teamPerformanceUsdtRaw?: string;
  /** The purchases of the referred wallet and of everyone below it. */
  branchPerformanceUsdtRaw?: string;
  effective: boolean;
};

export type VornTeam = {
  wallet: Hex;
  communityUsdtRaw: string;
  directUsdtRaw: string;
  usdtDecimals: number;
  teamLevel?: string;
  directReferrals: VornDirectReferral[];
};

export function parseVornTeam(answer: unknown, wallet: string): VornTeam {
  const label = 'team';
  const { data, required, optional } = fieldsOf(answer, label);
  const owner = required('wallet', requireVornAddress);
  if (!areAddressesEqual(owner, wallet)) throw new VornApiError('VORN team wallet does not match');
  return withoutUndefined({
    wallet: owner,
    communityUsdtRaw: requireRawAmount(data.communityUsdtRaw, `${label} communityUsdtRaw`),
    directUsdtRaw: requireRawAmount(data.directUsdtRaw, `${label} directUsdtRaw`),
    usdtDecimals: required('usdtDecimals', requireVornDecimals),
    teamLevel: data.teamLevel === '' ? undefined : optional('teamLevel', requireVornLabel),
    directReferrals: requireDirectReferralWallets(data.directReferrals, `${label} directReferrals`),
  });
}

/** Also accepts a number, as long as it is a safe integer. */
export function requireRawAmount(value: unknown, label: string): string {
  const text = Number.isSafeInteger(value) ? String(value) : typeof value === 'string' ? value.trim() : '';
  if (!/^\d+$/.test(text) || readAmount(text) === undefined) throw invalidVornField(label);
  return text;
}

export function requireDirectReferralWallets(
  value: unknown,
  label: string,
  mayMissPrincipal = false,
): VornDirectReferral[] {
  if (!Array.isArray(value)) throw invalidVornField(label);
  return value.map((item, index) => {
    const itemLabel = `${label}[${index}]`;
    const data = requireVornObject(item, itemLabel);
    const read = (name: keyof VornDirectReferral) =>
      isAbsent(data[name]) ? undefined : requireRawAmount(data[name], `${itemLabel}.${name}`);
    const wallet = requireVornAddress(data.wallet, `${itemLabel}.wallet`);
    const principalUsdtRaw =
      isAbsent(data.principalUsdtRaw) && mayMissPrincipal
        ? undefined
        : requireRawAmount(data.principalUsdtRaw, `${itemLabel}.principalUsdtRaw`);
    const effective = requireVornBoolean(data.effective, `${itemLabel}.effective`);
    return withoutUndefined({
      wallet,
      principalUsdtRaw,
      teamPerformanceUsdtRaw: read('teamPerformanceUsdtRaw'),
      branchPerformanceUsdtRaw: read('branchPerformanceUsdtRaw'),
      effective,
    });
  });
}
