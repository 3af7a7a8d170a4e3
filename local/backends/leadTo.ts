import { html, page } from '../html';

/**
 * A page that sends the visitor to the wallet. A redirect would not do: the app's address can have a scheme of its
 * own.
 */
export function leadTo(url: string, title: string) {
  if (!URL.canParse(url) || /^(javascript|data):/i.test(url)) {
    return page({ title, content: html`<p>You can go back to the wallet.</p>` });
  }
  return page({
    title,
    content: html`<p><a id="back" href="${url}">Back to the wallet</a></p>
<script>location.href = document.getElementById('back').href;</script>`,
  });
}
