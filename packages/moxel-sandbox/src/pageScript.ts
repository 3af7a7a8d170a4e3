/**
 * Passes messages between the wallet and the page's worker. In a browser, which replaces the phone's web view, the
 * worker of a page without an origin has no WebCrypto: the page does that work there, and keeps the keys.
 */
export const PAGE_SCRIPT = `
var keys = [];
function lend(value) {
  if (value instanceof CryptoKey) {
    return {
      keyId: keys.push(value) - 1,
      type: value.type, extractable: value.extractable, algorithm: value.algorithm, usages: value.usages,
    };
  }
  if (value && value.privateKey) return { publicKey: lend(value.publicKey), privateKey: lend(value.privateKey) };
  return value;
}
function takeBack(value) {
  if (!value || value.constructor !== Object) return value;
  if ('keyId' in value) return keys[value.keyId];
  return Object.fromEntries(Object.entries(value).map(function (entry) { return [entry[0], takeBack(entry[1])]; }));
}
worker.onmessage = function (event) {
  var data = event.data;
  if (typeof data === 'string') return ReactNativeWebView.postMessage(data);
  Promise.resolve().then(function () { return crypto.subtle[data.method].apply(crypto.subtle, data.args.map(takeBack)); }).then(
    function (result) { worker.postMessage({ cryptoId: data.cryptoId, result: lend(result) }); },
    function (error) { worker.postMessage({ cryptoId: data.cryptoId, error: error.message, name: error.name }); }
  );
};
function hearWallet(text) { worker.postMessage(text); }
`;
