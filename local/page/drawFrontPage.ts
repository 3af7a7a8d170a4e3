import type { Command, Panel } from '../backends/backend';
import { createWorldPanel } from '../createWorldPanel';
import { Html, html, page } from '../html';
import type { WorldParts } from '../WorldParts';

/** Submits a form as JSON and shows the result. A field whose example is not a string contains JSON. */
const SCRIPT = new Html(`<script>
  addEventListener('submit', async (event) => {
    event.preventDefault();
    const form = event.target;
    const output = form.querySelector('output');
    output.value = '…';
    try {
      const fields = [...form.querySelectorAll('[name]')];
      const input = fields.map(({ name, value, dataset }) => [name, dataset.kind === 'json' ? JSON.parse(value) : value]);
      const body = JSON.stringify(Object.fromEntries(input));
      const response = await fetch(form.getAttribute('action'), { method: 'POST', body });
      const { result = 'Done', error } = response.status === 204 ? {} : await response.json();
      output.value = error ?? (typeof result === 'string' ? result : JSON.stringify(result));
    } catch (error) {
      output.value = error.message;
    }
  });
</script>`);

/** The control page for people: all notes, the commands that have a button, and the scenarios. */
export async function drawFrontPage(world: WorldParts) {
  const { backends } = world;
  const panels = await Promise.all([
    drawPanel('world', createWorldPanel(world)),
    ...backends.names.map(async (name) => drawPanel(name, await backends.load(name))),
  ]);
  const scenarios = await Promise.all(backends.names.map((name) => drawScenarios(world, name)));
  return page({
    title: 'Control page of the local back ends',
    content: html`${panels}<h2>Scenarios</h2>${scenarios}${SCRIPT}`,
  });
}

async function drawPanel(service: string, { notes, commands = {} }: Panel): Promise<Html | undefined> {
  const rows = Object.entries((await notes?.()) ?? {}).map(
    ([label, text]) =>
      html`<dt>${label}</dt><dd>${/^https?:\S+$/.test(text) ? html`<a href="${text}">${text}</a>` : text}</dd>`,
  );
  const forms = Object.entries(commands).flatMap(([name, { button }]) =>
    button ? [drawButton(`${service}/${name}`, button)] : [],
  );
  if (rows.length + forms.length === 0) return undefined;
  return html`${service === 'world' ? '' : html`<h2>${service}</h2>`}<dl>${rows}</dl>${forms}`;
}

function drawButton(path: string, { label, example }: NonNullable<Command['button']>): Html {
  const fields = Object.entries(example).map(([name, value]) => {
    const [kind, text] = typeof value === 'string' ? ['text', value] : ['json', JSON.stringify(value)];
    return html`<label>${name}<input name="${name}" value="${text}" data-kind="${kind}"></label>`;
  });
  return html`<form action="/control/${path}">${fields}<button>${label}</button><output></output></form>`;
}

async function drawScenarios({ backends }: WorldParts, name: string): Promise<Html> {
  const options = (await backends.scenariosOf(name)).map(
    (scenario) => html`<option ${scenario === backends.scenarioOf(name) ? 'selected' : ''}>${scenario}</option>`,
  );
  return html`<form action="/control/${name}" onchange="this.requestSubmit()" style="display: inline-flex; width: 14rem">
    <label>${name}<select name="scenario">${options}</select></label><output></output></form>`;
}
