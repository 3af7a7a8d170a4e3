/** The page where one Moxel runs, isolated from the wallet. */

import { PAGE_SCRIPT } from './pageScript';
import { SANDBOX_SCRIPT } from './sandboxScript';

/** The script that locks its page down, and then runs one Moxel as the wallet's messages tell it. */
export function getSandboxScript(): string {
  return SANDBOX_SCRIPT;
}

/**
 * The page for one Moxel. Its code runs in a worker, because web views share one thread for their pages and an endless
 * loop would block them all. Without network access, the code is kept from the network twice: by its compartment, and
 * by the page's content security policy.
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

/** Escapes everything in a text that would end the script element. */
const inScript = (text: string) => text.replace(/<\/(?=script)/gi, '<\\/').replaceAll('<!--', '<\\!--');
