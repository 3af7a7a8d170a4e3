import { html, page } from '../html';

/** Leads a visitor to the wallet. A page does it, since an app's address may be no web address. */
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
