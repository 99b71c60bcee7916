import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { answerForms, canHaveAnswerForm, type AnswerFormName } from '../../sandbox/world/answer-forms';
import { expect, startAs, test } from '../app';
import { Customer } from './customer';
import { rules } from './rules';
import { fixedWalks } from './fixed-walks';
import { type Mishap, canOccur, mishaps, noMishap } from './mishaps';
import { OwnBrowser } from './own-browser';
import { type Way, ways } from './ways';

const isWhole = process.env['WALKS'] === 'all';
/**
 * Form in which the simulated back ends write their answers, such as "amount as a list". The environment variable
 * `FORM` selects it. If it is set, additional tests combine this form with each problem in `mishaps`, such as a lost
 * answer.
 */
const pairedForm = process.env['FORM'] as AnswerFormName | undefined;
if (pairedForm && !(pairedForm in answerForms))
  throw new Error(`The forms are: ${Object.keys(answerForms).join(', ')}`);
/** Part of the walks to run, such as "3/40". The parts are mixed from all ways to pay and all mishaps. */
const [part, parts] = (process.env['PART'] ?? '1/1').split('/').map(Number);
const undisturbed = 'nothing goes wrong';
const walked = new Set<string>();

function walk(way: Way, what: string, mishap: Mishap, form?: AnswerFormName): void {
  if (mishap.canOccurWith && !mishap.canOccurWith(way)) return;
  const name = `${way.name}: ${what}`;
  if (
    !fixedWalks.has(name) &&
    !(isWhole && (way.isFirstOfItsKind || mishap === noMishap || (form && form === pairedForm)))
  )
    return;
  walked.add(name);
  if (!isInPart(name)) return;
  test(name, async ({ page, playwright, problems, sandbox }, info) => {
    // The test in which nothing goes wrong records its pages and requests in a file. They show which problems can't
    // occur during this purchase, so that the tests of these problems are skipped.
    const learned = join(info.project.outputDir, '.met', `${way.name}.json`);
    const never = 'It never comes to that';
    if (existsSync(learned)) test.skip(!canOccur(mishap, JSON.parse(readFileSync(learned, 'utf8'))), never);

    test.setTimeout(150_000);
    sandbox.state.answerForm = form;
    const { user } = way.errand;
    const browser = mishap.endsBrowser && new OwnBrowser(playwright.chromium, info.outputPath('profile'), problems);
    const app = browser ? await browser.startAs(user) : page;
    const customer = new Customer(app.context(), app, sandbox, way, mishap, browser);
    if (!browser) {
      await page.clock.install();
      await startAs(page, user, { remembered: true });
    }
    const gaveUp = await customer.getIt().then(
      () => [],
      (reason: unknown) => [String(reason)],
    );
    if (browser) await browser.remove();
    if (what === undisturbed) {
      mkdirSync(dirname(learned), { recursive: true });
      writeFileSync(learned, JSON.stringify([...customer.met]));
    }
    const hasOccurred = mishap.buysAgain ? customer.isStruck : canOccur(mishap, [...customer.met]);
    if (fixedWalks.has(name)) expect(hasOccurred, `${never}: remove it from fixed-walks.ts`).toBe(true);
    test.skip(!hasOccurred, never);
    expect([...gaveUp, ...rules.flatMap((rule) => rule(customer))], customer.story()).toEqual([]);
  });
}

/** Whether a walk belongs to the part that shall run. The sum mixes the walks, but is the same in each run. */
function isInPart(name: string): boolean {
  const sum = [...name].reduce((total, letter) => (total * 31 + letter.charCodeAt(0)) % 1_000_003, 0);
  return sum % parts === part - 1;
}

for (const way of ways) {
  test.describe(() => {
    test.use({ country: way.country });
    walk(way, undisturbed, noMishap);
    for (const form of Object.keys(answerForms) as AnswerFormName[])
      if (canHaveAnswerForm(way, form)) walk(way, form, noMishap, form);
    for (const [name, mishap] of Object.entries(mishaps)) {
      walk(way, name, mishap);
      if (pairedForm && canHaveAnswerForm(way, pairedForm)) walk(way, `${pairedForm}, ${name}`, mishap, pairedForm);
    }
  });
}

const gone = [...fixedWalks].filter((name) => !walked.has(name));
if (gone.length) throw new Error(`Nobody can walk these any more (fixed-walks.ts): ${gone.join('; ')}`);
