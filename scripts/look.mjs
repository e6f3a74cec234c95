// npm run look: pictures of the app as a demo member sees it, on a phone of 390 x 844.
//
//   npm run look -- home.png ZONES "Book club" zone.png
//
// The arguments are done in their order:
//   name.png        takes a picture
//   Some text       taps the control or text of that name
//   Label=text      fills in a field
//   down, back      scrolls by a screen; presses the back key
//   page.…          any code with Playwright's page
// Before them: --as=ben@example.org (--as= for nobody), --dark, --large (texts at 200 %)
import { mkdirSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import prepare from '../tests/support/prepare.js';
import { openApp, pressBack, signIn, startBrowser, startCommunity } from '../tests/support/phone.ts';
import { main, Trouble } from './workspace.mjs';

const options = process.argv.slice(2).filter(argument => argument.startsWith('--'));
const steps = process.argv.slice(2).filter(argument => !argument.startsWith('--'));
const member = options.find(option => option.startsWith('--as='))?.slice(5) ?? 'asha@example.org';

main(async () => {
  const remove = await prepare();
  const community = await startCommunity(line => console.log(`server: ${line}`));
  const browser = await startBrowser();
  try {
    const page = await openApp(
      browser,
      community.url,
      {
        colorScheme: options.includes('--dark') ? 'dark' : 'light',
      },
      trouble => console.log(`trouble: ${trouble}`),
    );
    page.setDefaultTimeout(5000);
    if (options.includes('--large')) await page.addStyleTag({ content: 'html { font-size: 200% !important }' });
    if (member) await attempt(page, `Signing in as ${member}`, () => signIn(page, member));
    for (const step of steps) await attempt(page, `"${step}"`, () => take(page, step));
  } finally {
    await browser.close();
    await community.close();
    remove();
  }
});

async function attempt(page, what, work) {
  try {
    await work();
  } catch (error) {
    await picture(page, 'dist/failures/look.png');
    throw new Trouble(`${what} didn't work: ${error.message}`);
  }
}

async function take(page, step) {
  if (step.endsWith('.png')) await picture(page, step);
  else if (step.startsWith('page.')) await new Function('page', `return ${step}`)(page);
  else if (step === 'down') await page.mouse.move(195, 400).then(() => page.mouse.wheel(0, 600));
  else if (step === 'back') await pressBack(page);
  else if (/^[^=]+=/.test(step))
    await page
      .getByLabel(step.split('=')[0])
      .first()
      .fill(step.slice(step.indexOf('=') + 1));
  else await named(page, step).click();
}

function named(page, name) {
  const controls = ['button', 'tab', 'link', 'menuitem', 'checkbox', 'radio', 'option']
    .map(role => page.getByRole(role, { name }))
    .reduce((all, next) => all.or(next));
  return controls.or(page.getByText(name)).filter({ visible: true }).first();
}

async function picture(page, name) {
  const path = resolve(process.env.INIT_CWD ?? '.', name);
  mkdirSync(dirname(path), { recursive: true });
  await page.waitForLoadState('networkidle', { timeout: 3000 }).catch(() => undefined);
  await page.waitForTimeout(300);
  await page.screenshot({ path });
  console.log(path);
}
