/*
 * Runs the one action an announcement can carry: copying its link or opening it. The returned
 * callback catches and logs its own errors, shows a toast and resolves to false, so callers need
 * not handle a rejection.
 */
import { ToastSeverity, toast } from '@nembra/design-system';
import type { VornAnnouncement } from '@nembra/vorn-protocol';
import { useCallback } from 'react';
import { PROTOCOLS } from '~/constants/deeplinks';
import { strings } from '~/locales/i18n';
import { links } from '~/platform/links';
import { ClipboardHelper } from '~/util/clipboard';
import { AppLogger } from '~/util/logger';
import { getURLProtocol } from '~/util/urls';

/** Web pages and the app's own links. Any other scheme could start something unsafe. */
const OPENABLE: readonly unknown[] = [PROTOCOLS.HTTPS, PROTOCOLS.NEMBRA, PROTOCOLS.VORNEL];

type Action = Partial<Pick<VornAnnouncement, 'actionType' | 'actionUrl'>>;

/** Copies or opens the link of an announcement. Resolves to whether this worked. */
export function useVornAnnouncementAction(): (announcement?: Action) => Promise<boolean> {
  return useCallback(async ({ actionType, actionUrl } = {}) => {
    // Without a link nothing is logged or shown; false is the only sign.
    if (!actionUrl) return false;
    try {
      if (actionType === 'COPY_URL') {
        await ClipboardHelper.setString(actionUrl);
        toast({ title: strings('vorn_announcements.copied'), severity: ToastSeverity.Success });
      } else {
        // Comes before `links.open`; the throw lands in the catch below, so a refused scheme is
        // reported like a failed open.
        if (!OPENABLE.includes(getURLProtocol(actionUrl))) throw new Error('The announcement names no page to open');
        await links.open(actionUrl);
      }
      return true;
    } catch (error) {
      AppLogger.error(error, 'Failed to run VORN announcement action');
      toast({ title: strings('vorn_announcements.action_error') });
      return false;
    }
  }, []);
}
