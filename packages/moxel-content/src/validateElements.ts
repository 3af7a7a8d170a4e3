import type { MoxelElement } from '@nembra/moxel-sdk';
import { AssertionError, assert } from '@nembra/moxel-utils';
import { toErrorMessage } from '@nembra/primitives';
import { CONTENT_MESSAGES } from './messages';
import { parseNembraUrl } from './parseNembraUrl';
import { walkElements } from './walkElements';

export type ContentHooks = {
  isOnPhishingList(url: string): boolean;
  /** The installed Moxel, or undefined. */
  getMoxel(moxelId: string): unknown;
  /** The wallet's account for a CAIP-10 id, or undefined. */
  getAccountByAddress(accountId: string): unknown;
  /** Whether the Moxel that shows the content has the permission. */
  hasPermission(permissionName: string): boolean;
};

const ALLOWED_PROTOCOLS = ['https:', 'mailto:', 'nembra:'];

/** Throws for the first rule that the element or one of its descendants breaks. */
export function validateElements(element: MoxelElement, hooks: ContentHooks): void {
  walkElements(element, (node) => {
    if (isOfKind(node, 'Link')) validateLink(node.props.href, hooks);
    if (isOfKind(node, 'AssetSelector')) {
      const [accountId] = node.props.addresses;
      assert(accountId && hooks.getAccountByAddress(accountId), CONTENT_MESSAGES.accountUnknown(`${accountId}`));
    }
    if (isOfKind(node, 'Image')) validateImage(node.props.src, hooks);
    // Elements in properties are shown too, so they must follow the same rules.
    if (isOfKind(node, 'Card')) {
      if (node.props.image) validateImage(node.props.image, hooks);
      if (typeof node.props.title === 'object') validateElements(node.props.title, hooks);
    }
    if (isOfKind(node, 'Tooltip') && typeof node.props.content === 'object') {
      validateElements(node.props.content, hooks);
    }
    return undefined;
  });
}

/** Throws for an unsafe link. */
export function validateLink(
  href: string,
  { isOnPhishingList, getMoxel }: Pick<ContentHooks, 'isOnPhishingList' | 'getMoxel'>,
): void {
  try {
    const url = new URL(href);
    assert(ALLOWED_PROTOCOLS.includes(url.protocol), CONTENT_MESSAGES.protocol(ALLOWED_PROTOCOLS));
    if (url.protocol === 'mailto:') {
      for (const address of url.pathname.split(',')) validateEmail(address, isOnPhishingList);
      return;
    }
    if (url.protocol === 'nembra:') {
      const { moxelId } = parseNembraUrl(href);
      assert(!moxelId || getMoxel(moxelId), CONTENT_MESSAGES.moxelMissing);
    }
    assert(!isOnPhishingList(url.href), CONTENT_MESSAGES.urlRefused);
  } catch (error) {
    const reason = error instanceof AssertionError ? toErrorMessage(error) : CONTENT_MESSAGES.unparsable;
    throw new Error(CONTENT_MESSAGES.invalidUrl(reason));
  }
}

function validateEmail(address: string, isOnPhishingList: ContentHooks['isOnPhishingList']): void {
  const parts = address.split('@');
  assert(parts.length === 2, CONTENT_MESSAGES.email(address));
  const domain = parts[1] ?? '';
  assert(!domain.includes(':'), CONTENT_MESSAGES.emailDomain);
  assert(!isOnPhishingList(`https://${domain}`), CONTENT_MESSAGES.urlRefused);
}

function validateImage(source: string, { hasPermission }: ContentHooks): void {
  if (!URL.canParse(source)) return;
  assert(hasPermission('endowment:network-access'), CONTENT_MESSAGES.externalImage);
}

export function isOfKind<Kind extends MoxelElement['type']>(
  node: MoxelElement,
  kind: Kind,
): node is MoxelElement<Kind> {
  return node.type === kind;
}
