/*
 * Turns the query of a deep link into an approval, builds the address of the page that shows it,
 * and reads the messages from that page. The values from the link and the text of an error are
 * limited in length, and unusable input leaves a field out or gives undefined. No state is kept
 * between the calls.
 */
import { isObject, tryParseJson } from '@nembra/primitives';
import { buildSettings } from '~/platform/build-settings';
import { isOfOrigin } from './urls';

export type AgenticApproval = {
  projectId?: string;
  approvalId?: string;
  /** The signature of the approval service over the approved operation. */
  rudedSignature?: string;
  operationType?: string;
  subjectId?: string;
};

export type ApprovalEvent = { approvalId?: string } & (
  | { type: 'approved' | 'rejected' | 'close' }
  | { type: 'error'; message: string }
);

const LONGEST_PARAMETER = 2_000;
const LONGEST_MESSAGE = 300;
const EVENT_TYPES: readonly unknown[] = ['approved', 'rejected', 'close'];
const NAMES = ['projectId', 'approvalId', 'rudedSignature', 'operationType', 'subjectId'] as const;

/** Shows an operation of the command line on a page of the dashboard, where the user approves it. */
export const AgenticCliApprovalService = {
  parseDeeplinkQuery(actionPath: string): AgenticApproval {
    const query = new URLSearchParams(actionPath.split('?')[1] ?? '');
    const entries = NAMES.map((name) => [name, query.get(name)] as const);
    // A missing, empty or overlong value loses its key, while the others stay:
    // `?projectId=p1&approvalId=` gives `{ projectId: 'p1' }`.
    return Object.fromEntries(entries.filter(([, value]) => value && value.length <= LONGEST_PARAMETER));
  },

  /** Some senders encode a parameter twice. */
  decodeDeeplinkParam(value: string | undefined): string | undefined {
    try {
      // After URLSearchParams has turned `a%252Fb` into `a%2Fb`, this second pass gives `a/b`. A
      // stray `%` makes it throw, and the value is returned unchanged.
      return value && decodeURIComponent(value);
    } catch {
      return value;
    }
  },

  buildWebViewUrl(approval: AgenticApproval): string {
    // The signature is taken out of the query and put behind the `#`, a part that is not sent to
    // servers.
    const { rudedSignature, ...others } = approval;
    const query = Object.entries(others).flatMap(([name, value]) =>
      value ? [`${name}=${encodeURIComponent(value)}`] : [],
    );
    const signature = rudedSignature ? `#signature=${encodeURIComponent(rudedSignature)}` : '';
    return `${buildSettings.agenticApprovalUrl}?${query.join('&')}${signature}`;
  },

  shouldLoadInWebView: (url: string): boolean => isOfOrigin(url, buildSettings.agenticApprovalUrl),

  parseEvent(data: string): ApprovalEvent | undefined {
    const event = tryParseJson(data);
    if (!isObject(event)) return undefined;
    const { type, message } = event;
    const approvalId = typeof event.approvalId === 'string' ? event.approvalId : undefined;
    // The cast only satisfies the union; `type` can be any of the three.
    if (EVENT_TYPES.includes(type)) return { type: type as 'close', approvalId };
    if (type !== 'error') return undefined;
    return { type, approvalId, message: String(message ?? '').slice(0, LONGEST_MESSAGE) };
  },
};
