/*
 * Renders one letter per network on a small page in Chromium and saves a screenshot of it among
 * the app's images, over any picture of that name. The list joins the known networks that have
 * both a picture and a colour with entries written out by hand. All of it runs at the top level,
 * as a script, and one browser page serves for every mark.
 */
import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { isTestNetwork, KNOWN_NETWORKS, NETWORKS } from '@nembra/primitives';
import { chromium } from 'playwright-core';
import { CHROMIUM_ARGS, ensureChromium } from './lib/chromium.ts';

type Mark = { letter: string; color: string; isTest?: boolean };

/**
 * Draws the pictures of networks: `tsx tools/draw-network-marks.ts`. A network has a letter on its colour, a test network
 * the same letter in that colour on a pale ground, so that users can tell them apart. `NETWORKS` has the colours.
 */
const marks: Record<string, Mark> = {
  ...Object.fromEntries(
    KNOWN_NETWORKS.flatMap((network): [string, Mark][] => {
      const { picture, color, name } = network;
      const letter = name.charAt(0).toUpperCase();
      // The empty array makes `flatMap` leave out a network that lacks a picture or a colour.
      // Where a file name also stands among the entries below, the later one wins.
      return picture && color ? [[`${picture}.png`, { letter, color, isTest: isTestNetwork(network) }]] : [];
    }),
  ),
  // It bears Ethereum's letter.
  'sepolia.png': { letter: 'E', color: NETWORKS.SEPOLIA.color, isTest: true },
  'bitcoin-logo.png': { letter: 'B', color: '#c96f0a' },
  'bitcoin-testnet-logo.png': { letter: 'B', color: '#c96f0a', isTest: true },
  'bitcoin-signet-logo.png': { letter: 'B', color: '#8a3fa0', isTest: true },
  'solana-logo.png': { letter: 'S', color: '#6b3fd4' },
  'solana-devnet.jpg': { letter: 'S', color: '#6b3fd4', isTest: true },
  'tron.png': { letter: 'T', color: '#b8202c' },
  'xlm.png': { letter: 'X', color: '#2b3440' },
};

const SIDE = 96;
/**
 * Both addresses start from this module, so the script works from any folder.
 */
const imagesFolder = new URL('../app/images/', import.meta.url);
const fontFile = new URL('../node_modules/@expo-google-fonts/geist/600SemiBold/Geist_600SemiBold.ttf', import.meta.url);

const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
const page = await browser.newPage({ viewport: { width: SIDE, height: SIDE } });
for (const [fileName, { letter, color, isTest = false }] of Object.entries(marks)) {
  // A test network gets 16% of its colour mixed into white as ground and the full colour as ink;
  // others get white on the full colour.
  const [ground, ink] = isTest ? [`color-mix(in srgb, ${color} 16%, white)`, color] : [color, 'white'];
  // The font is carried inside the page as base64, because a page made by `setContent` has no
  // address from which it may load local files.
  await page.setContent(`<style>
    @font-face { font-family: Geist; src: url(data:font/ttf;base64,${readFileSync(fontFile).toString('base64')}); }
    body { margin: 0; height: ${SIDE}px; display: grid; place-items: center; background: ${ground}; color: ${ink};
      font: 600 54px/1 Geist; }
  </style>${letter}`);
  // Waits for the font, so that the letter isn't pictured in a substitute.
  await page.evaluate(() => document.fonts.load('600 54px Geist'));
  const path = fileURLToPath(new URL(fileName, imagesFolder));
  // The ending of the name decides the format, so that a `.jpg` really holds a JPEG.
  await page.screenshot(fileName.endsWith('.jpg') ? { path, type: 'jpeg', quality: 90 } : { path });
}
await browser.close();
