import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { answerForms, canHaveAnswerForm, type AnswerFormName } from '../../sandbox/world/answer-forms';
import { expect, startAs, test } from '../app';
import { Customer } from './customer';
import { rules } from './rules';
import { fixedWalks } from './fixed-walks';
import { type Mishap, canOccur, mishaps, noMishap } from './mishaps';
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
  test(name, async ({ page, context, sandbox }, info) => {
    // The test in which nothing goes wrong records its pages and requests in a file. They show which problems can't
    // occur during this purchase, so that the tests of these problems are skipped.
    const learned = join(info.project.outputDir, '.met', `${way.name}.json`);
    const never = 'It never comes to that';
    if (existsSync(learned)) test.skip(!canOccur(mishap, JSON.parse(readFileSync(learned, 'utf8'))), never);

    test.setTimeout(150_000);
    await page.clock.install();
    sandbox.state.answerForm = form;
    const customer = new Customer(context, page, sandbox, way, mishap);
    await startAs(page, way.errand.user, { remembered: true });
    const gaveUp = await customer.getIt().then(
      () => [],
      (reason: unknown) => [String(reason)],
    );
    if (what === undisturbed) {
      mkdirSync(dirname(learned), { recursive: true });
      writeFileSync(learned, JSON.stringify([...customer.met]));
    }
    test.skip(!canOccur(mishap, [...customer.met]), never);
    expect([...gaveUp, ...rules.flatMap((rule) => rule(customer))], customer.story()).toEqual([]);
  });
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
