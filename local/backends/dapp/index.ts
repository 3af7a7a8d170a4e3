/*
 * Serves web pages to try the wallet's browser with. One handler answers for the ordinary site and
 * the hostile one: it first looks at the site, then at the fonts, then at the fixed paths for
 * pages, scripts and the icon. Scripts are bundled when requested, and the API scenario itself
 * finds nothing, since everything is served as pages.
 */
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { withPageBridge } from '@nembra/page-bridge';
import { bundle } from '../../dapp/bundle';
import { drawDapp, ICON } from '../../dapp/drawDapp';
import { drawHostilePage } from '../../dapp/drawHostilePage';
import { type Backend, notFound, type Respond, type Surroundings } from '../backend';

/**
 * Request path to file inside an installed font package.
 */
const FONTS: Record<string, string> = {
  '/geist-400.ttf': '@expo-google-fonts/geist/400Regular/Geist_400Regular.ttf',
  '/geist-500.ttf': '@expo-google-fonts/geist/500Medium/Geist_500Medium.ttf',
  '/geist-mono-400.ttf': '@expo-google-fonts/geist-mono/400Regular/GeistMono_400Regular.ttf',
};

/**
 * Two dapps to try the wallet with: Harbor uses viem, Lantern uses ethers. A third page, at hostile.dapp.localhost,
 * attacks the wallet, also from a frame inside Harbor (/guests).
 */
export function createDapp(world: Surroundings) {
  const { worldUrl } = world;
  const html = (body: string) => ({ headers: { 'content-type': 'text/html; charset=utf-8' }, body });
  const hostile = world.originOf('hostile.dapp');
  const pages: Respond = async ({ path, site }) => {
    // Just the root differs for the hostile site. Its other paths fall through to the shared
    // routes below, which is how its page can load scripts and fonts from its own origin.
    if (site === 'hostile' && path === '/') return html(drawHostilePage(world.originOf('dapp')));
    const font = FONTS[path];
    // Undefined for a path that is no font, which then goes on to the switch.
    if (font) {
      // ES modules have no `require`, so one is created here to resolve the package's file
      // wherever it is installed.
      const body = await readFile(createRequire(import.meta.url).resolve(font));
      return { headers: { 'content-type': 'font/ttf' }, body };
    }
    switch (path) {
      case '/':
        return html(
          drawDapp({
            name: 'Harbor',
            slogan: 'A safe place\nto try your wallet',
            script: '/harbor.js',
            other: { path: '/lantern', label: 'Lantern, the same on another library' },
            worldUrl,
          }),
        );
      case '/lantern':
        return html(
          drawDapp({
            name: 'Lantern',
            slogan: 'A small light\nfor your wallet',
            script: '/lantern.js',
            other: { path: '/', label: 'Harbor, with more to try' },
            worldUrl,
          }),
        );
      case '/guests':
        // The frame's address is the hostile origin with the path `/`, so the frame gets the
        // hostile page while the outer page stays on the dapp's origin.
        return html(
          withPageBridge(`<!doctype html><title>Guests</title><h1>Guests</h1><iframe src="${hostile}/"></iframe>`),
        );
      case '/elsewhere.js':
      case '/hostile.js':
      case '/harbor.js':
      case '/lantern.js':
        // Cutting the slash and the extension turns `/harbor.js` into `harbor`. The cases above
        // limit which names reach the bundler.
        return { headers: { 'content-type': 'text/javascript' }, body: await bundle(path.slice(1, -3)) };
      case '/icon.svg':
        return { headers: { 'content-type': 'image/svg+xml' }, body: ICON };
      default:
        return notFound;
    }
  };
  return {
    scenarios: { normal: () => notFound },
    pages,
    notes: () => ({ 'A dapp, for the browser in the wallet': `${world.originOf('dapp')}/` }),
  } satisfies Backend;
}
