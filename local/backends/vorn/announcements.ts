import type { VornAnnouncement } from '@nembra/vorn-protocol';
import { VORN_ROOT_WALLET } from './ReferralTree';

const DAY_MS = 86_400_000;

export const listAnnouncements = (now: number): VornAnnouncement[] => [
  {
    version: 'local-2',
    title: 'VORN can be redeemed for USDT',
    body: 'Sell VORN back at its list price, less a fee of 1%.\nThe USDT arrives in your wallet.',
    publishedAt: new Date(now - DAY_MS).toISOString(),
  },
  {
    version: 'local-1',
    title: 'Invite a friend',
    body: 'A new wallet joins with the address of a member. Give it this one, or your own.',
    publishedAt: new Date(now - 9 * DAY_MS).toISOString(),
    actionType: 'COPY_URL',
    actionLabel: 'Copy the address',
    actionUrl: VORN_ROOT_WALLET,
  },
];
