/** A script that delivers a message to its page, if that still has the intended origin. */
export function JS_POST_MESSAGE_TO_PROVIDER(message: object, targetOrigin: string): string {
  return `(function () {
  try {
    if (window.location.origin === ${toLiteral(targetOrigin)}) {
      window.postMessage(${toLiteral(message)}, ${toLiteral(targetOrigin)});
    }
  } catch (error) {}
})();`;
}

/**
 * A script that delivers a message to the frames inside a page. Frames of another origin are not accessible, and get
 * nothing.
 */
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

// Older web views treat these two characters as line ends, even inside a string.
function toLiteral(value: unknown): string {
  return JSON.stringify(value)
    .replace(/\u2028/g, '\\u2028')
    .replace(/\u2029/g, '\\u2029');
}
