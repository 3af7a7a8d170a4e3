/** The page in which one Moxel runs, cut off from the wallet. */

import { PAGE_SCRIPT } from './pageScript';
import { SANDBOX_SCRIPT } from './sandboxScript';

/** The script that locks its page down and then runs one Moxel, as the wallet's messages say. */
export function getSandboxScript(): string {
  return SANDBOX_SCRIPT;
}

/**
 * The page of one Moxel, which runs in a worker of it: web views share one thread for their pages, and code that never
 * comes to its end would hold up them all. The compartment inside keeps the code from the network; the page's own policy
 * does so once more for a Moxel that was not granted it.
 */
export function createSandboxPage({ hasNetwork }: { hasNetwork: boolean }): string {
  const policy = [
    "default-src 'none'",
    "script-src 'unsafe-inline' 'unsafe-eval'",
    'worker-src blob:',
    ...(hasNetwork ? ['connect-src *'] : []),
  ].join('; ');
  return `<!doctype html><html><head><meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="${policy}"></head><body><script>
var worker = new Worker(URL.createObjectURL(new Blob([${inScript(JSON.stringify(SANDBOX_SCRIPT))}])));
${PAGE_SCRIPT}
</script></body></html>`;
}

/** No text inside a script may end it. */
const inScript = (text: string) => text.replace(/<\/(?=script)/gi, '<\\/').replaceAll('<!--', '<\\!--');
