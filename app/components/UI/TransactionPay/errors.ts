import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';
import { ClipboardHelper } from '~/util/clipboard';

type ErrorLike = { code?: unknown; message?: unknown };

const DEVELOPER_ENVIRONMENTS = ['rc', 'exp', 'dev', 'test'];
/** A rejection by the user is not an error. */
const IGNORED_MESSAGES = ['Nembra Tx Signature: User denied transaction signature.'];

export const getErrorLike = (value: unknown): ErrorLike | undefined =>
  typeof value === 'object' && value !== null ? value : undefined;

export function getErrorCode(value: unknown): number | undefined {
  const code = getErrorLike(value)?.code;
  if (typeof code === 'number') return code;
  const number = typeof code === 'string' ? Number(code) : Number.NaN;
  return Number.isNaN(number) ? undefined : number;
}

export function getErrorMessage(value: unknown, fallback: string): string {
  const message = getErrorLike(value)?.message;
  return typeof message === 'string' ? message : fallback;
}

/** Shows the full error to a developer, with a button to copy it. */
export function showDevErrorAlert(
  title: string,
  { message, stack }: { message: string; stack?: string },
  environment = 'production',
): void {
  if (!DEVELOPER_ENVIRONMENTS.includes(environment)) return;
  if (IGNORED_MESSAGES.some((ignored) => message.includes(ignored))) return;
  const text = stack ?? message;
  showAlert({
    title,
    message: text,
    buttons: [
      { text: strings('pay.debug.copy'), onPress: () => void ClipboardHelper.setString(text) },
      { text: strings('pay.debug.dismiss'), style: 'cancel' },
    ],
  });
}
