/*
 * Shows two pages, one to log in the command line and one to approve an operation, each paired
 * with a POST route that its script calls. The script reads the secret part from the URL's
 * fragment, posts it, and reports the outcome to the app through the web view's message channel.
 * Successful posts are recorded in memory, where the two commands read them back.
 */
import * as v from 'valibot';
import { html, page } from '../../html';
import { issueToken, readToken } from '../authentication';
import { type Backend, command, notFound, type Respond } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';

/**
 * 30 × 86,400 = 2,592,000 seconds, which is thirty days.
 */
const CLI_SECONDS = 30 * 86_400;

/** The dashboard, where users log in the command line and approve its actions. */
export function createDashboard() {
  // Both lists grow in order of arrival and last as long as this backend. Repeated logins of one
  // profile are all kept.
  const logins: string[] = [];
  const approvals: { approvalId: string; signature: string }[] = [];

  // Browsers do not send a URL's fragment to the server, so the GET routes cannot see the token or
  // signature; the page's script has to pass them on in the body of the POST.
  const pages = endpoints({
    'GET /agentic/login': () =>
      page({
        title: 'Log in the command line',
        content: html`<p>The command line will act for your profile until you log it out.</p>
<form><button id="approve" type="button">Log in</button> <button id="reject" type="button">Not now</button></form>
<script type="module">
  const token = new URLSearchParams(location.hash.slice(1)).get('token');
  const tell = (event) => window.ReactNativeWebView.postMessage(JSON.stringify({ source: 'qx-agentic-cli', ...event }));
  document.getElementById('reject').onclick = () => tell({ type: 'rejected' });
  document.getElementById('approve').onclick = async () => {
    const answer = await fetch('/agentic/login', { method: 'POST', body: JSON.stringify({ token }) });
    const { cliToken } = answer.ok ? await answer.json() : {};
    tell(cliToken ? { type: 'approved', cliToken } : { type: 'error', message: 'The login has expired.' });
  };
</script>`,
      }),
    'POST /agentic/login': async ({ body }) => {
      const { token } = readInput(v.object({ token: v.string() }), body);
      // A token read for the dashboard is exchanged for a new one issued for the command line.
      // Since this is awaited before the push, a token that makes it throw leaves no login behind.
      const profile = await readToken(token, 'dashboard');
      logins.push(profile);
      return { body: { cliToken: await issueToken(profile, 'cli', CLI_SECONDS) } };
    },
    'GET /agentic/approval': ({ query: { approvalId = '', operationType = 'Operation', subjectId = '' } }) =>
      page({
        title: operationType,
        content: html`<p>The command line asks for it on ${subjectId}.</p>
<form data-id="${approvalId}"><button id="approve" type="button">Approve</button> <button id="reject" type="button">Refuse</button></form>
<script type="module">
  const approvalId = document.forms[0].dataset.id;
  const signature = new URLSearchParams(location.hash.slice(1)).get('signature') ?? '';
  const tell = (event) => window.ReactNativeWebView.postMessage(JSON.stringify({ approvalId, ...event }));
  document.getElementById('reject').onclick = () => tell({ type: 'rejected' });
  document.getElementById('approve').onclick = async () => {
    const answer = await fetch('/agentic/approval', { method: 'POST', body: JSON.stringify({ approvalId, signature }) });
    tell(answer.ok ? { type: 'approved' } : { type: 'error', message: 'The approval is not valid.' });
  };
</script>`,
      }),
    'POST /agentic/approval': ({ body }) => {
      // The page sends an empty signature when the fragment has none, and the minimum length of 1
      // turns that down before anything is recorded.
      const text = v.pipe(v.string(), v.minLength(1));
      approvals.push(readInput(v.object({ approvalId: text, signature: text }), body));
      // `fetch` counts 204 as ok, so the page's script reports the approval without reading a
      // body.
      return { status: 204 };
    },
  }) satisfies Respond;

  // The pages do the work here; requests to the API find nothing.
  return {
    scenarios: { normal: () => notFound },
    pages,
    commands: {
      readLogins: command({ input: v.object({}), run: () => logins }),
      readApprovals: command({ input: v.object({}), run: () => approvals }),
    },
  } satisfies Backend;
}
