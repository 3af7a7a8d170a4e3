import { CAIP_CHANNEL, EIP1193_CHANNEL, NOTIFICATION_NAMES, PAGE_TARGET } from './protocol';

/** How the wallet introduces itself to pages. */
const PROVIDER_INFO = {
  name: 'Lumarin',
  rdns: 'com.lumarin',
  icon: `data:image/svg+xml,${encodeURIComponent(
    '<svg xmlns="http://www.w3.org/2000/svg" width="96" height="96" viewBox="0 0 96 96">' +
      '<rect width="96" height="96" rx="22" fill="#12151a"/>' +
      '<path transform="translate(24 24)" d="M6 8v9M15 8v20M24 8v32M33 8v20M42 8v9" stroke="#f4f6f8" stroke-width="4.5" stroke-linecap="round"/>' +
      '</svg>',
  )}`,
};

/**
 * Connects a page with the wallet: `window.ethereum` (EIP-1193), announced by EIP-6963, and `window.lumarin.multichain`
 * for sessions over several chains (CAIP-25). Running it more than once in a page is harmless.
 */
export const InpageBridgeWeb3 = `(function () {
  var MARK = '__lumarinProvider';
  var view = window.ReactNativeWebView;
  if (window[MARK] || !view) return;
  Object.defineProperty(window, MARK, { value: true });

  // A page that begins again at 1 after a reload would repeat what the wallet has heard already.
  var lastId = crypto.getRandomValues(new Uint32Array(1))[0] * 1024;

  function createEmitter(target) {
    var listeners = {};
    target.on = target.addListener = function (event, listener) {
      (listeners[event] = listeners[event] || []).push(listener);
      return target;
    };
    target.once = function (event, listener) {
      function once() {
        target.removeListener(event, once);
        listener.apply(target, arguments);
      }
      once.listener = listener;
      return target.on(event, once);
    };
    target.off = target.removeListener = function (event, listener) {
      var index = (listeners[event] || []).findIndex(function (other) {
        return other === listener || other.listener === listener;
      });
      if (index >= 0) listeners[event] = listeners[event].filter(function (_, place) { return place !== index; });
      return target;
    };
    target.removeAllListeners = function (event) {
      if (event === undefined) listeners = {};
      else delete listeners[event];
      return target;
    };
    return function emit(event) {
      var values = Array.prototype.slice.call(arguments, 1);
      (listeners[event] || []).forEach(function (listener) {
        try {
          listener.apply(target, values);
        } catch (error) {
          setTimeout(function () { throw error; });
        }
      });
    };
  }

  function createChannel(name, onNotification) {
    var waiting = {};
    window.addEventListener('message', function (event) {
      var message = event.data;
      if (event.source !== window || !message || message.target !== '${PAGE_TARGET}' || message.name !== name) return;
      var data = message.data;
      if (!data || typeof data !== 'object') return;
      if (data.method) return onNotification(data);
      var answer = waiting[data.id];
      if (!answer) return;
      delete waiting[data.id];
      if (data.error) answer.reject(toError(data.error));
      else answer.resolve(data.result);
    });
    return function request(payload) {
      return new Promise(function (resolve, reject) {
        if (!payload || typeof payload !== 'object' || typeof payload.method !== 'string' || !payload.method) {
          return reject(toError({ code: -32600, message: 'Expected a single, non-array, object argument with a method.' }));
        }
        if (payload.params !== undefined && (typeof payload.params !== 'object' || payload.params === null)) {
          return reject(toError({ code: -32600, message: "'params' must be an object or array if provided." }));
        }
        var id = (lastId += 1);
        var data = { id: id, jsonrpc: '2.0', method: payload.method, params: payload.params };
        var text = JSON.stringify({ name: name, data: data });
        waiting[id] = { resolve: resolve, reject: reject };
        view.postMessage(text);
      });
    };
  }

  function toError(failure) {
    var error = new Error(failure.message);
    error.code = failure.code;
    if (failure.data !== undefined) error.data = failure.data;
    return error;
  }

  var ethereum = {};
  var emit = createEmitter(ethereum);
  var known = { accounts: [], chainId: null };

  function learnAccounts(accounts) {
    if (!Array.isArray(accounts) || JSON.stringify(accounts) === JSON.stringify(known.accounts)) return;
    known.accounts = accounts;
    emit('accountsChanged', accounts.slice());
  }
  function learnChain(chainId) {
    if (typeof chainId !== 'string' || chainId === known.chainId) return;
    var isFirst = known.chainId === null;
    known.chainId = chainId;
    if (isFirst) emit('connect', { chainId: chainId });
    else emit('chainChanged', chainId);
  }

  var send = createChannel('${EIP1193_CHANNEL}', function (notification) {
    var params = notification.params;
    if (notification.method === '${NOTIFICATION_NAMES.accountsChanged}') learnAccounts(params);
    else if (notification.method === '${NOTIFICATION_NAMES.chainChanged}') learnChain(params.chainId);
    else if (notification.method === '${NOTIFICATION_NAMES.unlockStateChanged}') learnAccounts(params.accounts);
    else if (notification.method === 'eth_subscription') emit('message', { type: 'eth_subscription', data: params });
  });
  ethereum.request = function (payload) {
    return send(payload).then(function (result) {
      if (/^eth_(requestAccounts|accounts)$/.test(payload.method) && Array.isArray(result)) learnAccounts(result);
      return result;
    });
  };
  ethereum.isConnected = function () { return known.chainId !== null; };

  var multichain = {};
  var emitMultichain = createEmitter(multichain);
  multichain.request = createChannel('${CAIP_CHANNEL}', function (notification) {
    emitMultichain('notification', { method: notification.method, params: notification.params });
  });

  send({ method: 'nembra_getProviderState' }).then(function (state) {
    // A page that has just opened has yet to ask, and hears only of what changes from here on.
    if (known.accounts.length === 0) known.accounts = state.accounts;
    learnChain(state.chainId);
  }, function () {});

  try {
    Object.defineProperty(window, 'ethereum', { value: ethereum, writable: true, configurable: true, enumerable: true });
    Object.defineProperty(window, 'lumarin', { value: Object.freeze({ ethereum: ethereum, multichain: multichain }) });
  } catch (error) {}

  var bytes = crypto.getRandomValues(new Uint8Array(16));
  bytes[6] = (bytes[6] & 15) | 64;
  bytes[8] = (bytes[8] & 63) | 128;
  var digits = Array.from(bytes, function (byte) { return (byte + 256).toString(16).slice(1); }).join('');
  var info = Object.freeze(Object.assign(
    { uuid: digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-') },
    ${JSON.stringify(PROVIDER_INFO)}
  ));
  function announce() {
    var detail = Object.freeze({ info: info, provider: ethereum });
    window.dispatchEvent(new CustomEvent('eip6963:announceProvider', { detail: detail }));
  }
  window.addEventListener('eip6963:requestProvider', announce);
  announce();
})();`;
