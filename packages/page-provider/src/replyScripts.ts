/** A script that gives a message to the page it runs in, if that is still the page for which it is meant. */
export function JS_POST_MESSAGE_TO_PROVIDER(message: object, targetOrigin: string): string {
  return `(function () {
  try {
    if (window.location.origin === ${toLiteral(targetOrigin)}) {
      window.postMessage(${toLiteral(message)}, ${toLiteral(targetOrigin)});
    }
  } catch (error) {}
})();`;
}

/** The same for the frames inside a page. One of another origin cannot be reached, and hears nothing. */
export function JS_IFRAME_POST_MESSAGE_TO_PROVIDER(message: object, targetOrigin: string): string {
  return `(function () {
  for (var index = 0; index < window.frames.length; index += 1) {
    try {
      var frame = window.frames[index];
      if (frame.location.origin !== ${toLiteral(targetOrigin)}) continue;
      frame.dispatchEvent(
        new frame.MessageEvent('message', { data: ${toLiteral(message)}, origin: ${toLiteral(targetOrigin)}, source: frame })
      );
    } catch (error) {}
  }
})();`;
}

// Older web views end a line of script at these two, even inside a text.
function toLiteral(value: unknown): string {
  return JSON.stringify(value)
    .replace(/\u2028/g, '\\u2028')
    .replace(/\u2029/g, '\\u2029');
}
