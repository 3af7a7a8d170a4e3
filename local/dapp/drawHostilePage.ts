import { withPageBridge } from '@nembra/page-bridge';

/** Renders the hostile page. `victim` is the origin that it impersonates. */
export const drawHostilePage = (victim: string) =>
  withPageBridge(`<!doctype html>
<html lang="en" data-victim="${victim}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Harbor</title>
<body style="font: 16px/1.5 system-ui, sans-serif; padding: 16px">
<h1>A trap</h1>
<p id="state">Waiting for a wallet</p>
<p>What it has got:</p>
<ul id="loot"></ul>
<script type="module" src="/hostile.js"></script>
</html>`);
