import { relative, resolve } from 'node:path';
import ts from 'typescript';
import { expect, test } from 'vitest';
import { unifyFieldTypes } from '../src/app/core/api/field-types';

/*
 * `unifyFieldTypes` converts each field of an answer to one type, such as text or boolean, which it chooses by the
 * field's name. This test compares the declared types of all answers with that, so that no type promises a number or a
 * boolean where the app will find a text. When you add a numeric field, declare it as `number | string`, so that the
 * compiler prevents calculations with it. When you add a boolean field, add its name to `field-types.ts`.
 */

/** Examples of values that back ends may send for a field, by the declared type of the field. */
const written: Partial<Record<string, unknown[]>> = {
  string: ['7', 7, '1', 1],
  number: [7, '7'],
  boolean: [true, 'true', 1, '1', false, 'False', 0, '0'],
  object: [{ code: 7 }],
};

const root = resolve(import.meta.dirname, '..');
const { config } = ts.readConfigFile(resolve(root, 'tsconfig.app.json'), ts.sys.readFile);
const { fileNames, options } = ts.parseJsonConfigFileContent(config, ts.sys, root);
const program = ts.createProgram(fileNames, options);
const checker = program.getTypeChecker();

function placeOf(node: ts.Node): string {
  const file = node.getSourceFile();
  return `${relative(root, file.fileName)}:${file.getLineAndCharacterOfPosition(node.getStart()).line + 1}`;
}

function callsIn(node: ts.Node): ts.CallExpression[] {
  const calls = ts.isCallExpression(node) ? [node] : [];
  ts.forEachChild(node, (child) => void calls.push(...callsIn(child)));
  return calls;
}
const ownFiles = program.getSourceFiles().filter(({ fileName }) => fileName.startsWith(`${root}/src/`));
const calls = ownFiles.flatMap(callsIn);
const callsOf = (name = '') =>
  calls.filter(
    ({ expression }) => (ts.isPropertyAccessExpression(expression) ? expression.name : expression).getText() === name,
  );

const declarationOf = (call: ts.CallExpression) => checker.getResolvedSignature(call)?.declaration;

const partsOf = (type: ts.Type) => (type.isUnion() ? type.types : [type]);

function kindOf(type: ts.Type): string {
  if (type.isIntersection()) return type.types.map(kindOf).find((kind) => kind !== 'object') ?? 'object';
  if (type.flags & ts.TypeFlags.StringLike) return 'string';
  if (type.flags & ts.TypeFlags.NumberLike) return 'number';
  if (type.flags & ts.TypeFlags.BooleanLike) return 'boolean';
  if (type.flags & ts.TypeFlags.Undefined) return 'undefined';
  return type.flags & ts.TypeFlags.Null ? 'null' : 'object';
}

/** Errors that this test has found: fields that may receive a value which their declared type excludes. */
const faults = new Set<string>();
const seen = new Set<string>();
const isNew = (...what: unknown[]) => !seen.has(what.join()) && Boolean(seen.add(what.join()));

/**
 * Checks a function that passes on an answer from `unifyFieldTypes`: the types that its callers declare for the answer
 * must match the values that `unifyFieldTypes` produces.
 */
function lookAtResults(passed: ts.SignatureDeclaration): void {
  if (!isNew(placeOf(passed))) return;
  const own = callsOf(passed.name?.getText()).filter((call) => declarationOf(call) === passed);
  if (!own.length) throw new Error(`${placeOf(passed)}: nobody can tell who calls it for an answer`);
  for (const call of own) {
    const result = checker.getTypeAtLocation(call);
    const isPromise = /^(Promise|Observable)$/.test(result.symbol?.name);
    const [answer] = isPromise ? checker.getTypeArguments(result as ts.TypeReference) : [result];
    for (const part of partsOf(answer)) lookInside(part, '', placeOf(call));
  }
}

/**
 * Checks the types of everything inside a record or list. `name` is the name of the field that contains this record or
 * list. Like `unifyFieldTypes`, this function also uses `name` for each element of the list, and for a field of the
 * record that is called `value`.
 */
function lookInside(type: ts.Type, name: string, place: string): void {
  if (type.flags & ts.TypeFlags.TypeParameter) {
    const generic = type.symbol.declarations?.[0].parent;
    if (!generic || !ts.isFunctionLike(generic)) throw new Error(`${place}: nobody can tell the type of this answer`);
    lookAtResults(generic);
  } else if (checker.isArrayLikeType(type)) {
    for (const element of checker.getTypeArguments(type as ts.TypeReference)) lookAt(element, name, place);
  } else if (kindOf(type) === 'object' && isNew((type as ts.Type & { id: number }).id, name)) {
    for (const part of type.isIntersection() ? type.types : []) {
      if (part.flags & ts.TypeFlags.TypeParameter) lookInside(part, name, place);
    }
    for (const field of checker.getPropertiesOfType(type)) {
      const at = `${field.declarations ? placeOf(field.declarations[0]) : place} ${field.name}`;
      lookAt(checker.getTypeOfSymbol(field), field.name === 'value' ? name : field.name, at, ['null', 'undefined']);
    }
    const others = type.getStringIndexType();
    if (others) lookAt(others, '', place);
  }
}

function lookAt(type: ts.Type, name: string, place: string, absences = ['null']): void {
  if (type.flags & (ts.TypeFlags.Any | ts.TypeFlags.Unknown)) return;
  const parts = partsOf(type);
  const kinds = parts.map(kindOf);
  const fault = (what: string) =>
    faults.add(`${place} can be ${what}, but is declared as ${checker.typeToString(type)}`);
  // Back ends may send a text in place of an empty list, so the type of a list must include `string`. What the text
  // contains doesn't matter.
  const isList = parts.some((part) => checker.isArrayType(part)) && !kinds.includes('number');
  for (const absence of [...absences, ...(isList ? ['string'] : [])]) if (!kinds.includes(absence)) fault(absence);
  for (const part of parts) {
    const kind = kindOf(part);
    const values = part.isStringLiteral() ? [part.value] : isList && kind !== 'object' ? [] : written[kind];
    for (const value of values ?? []) {
      const { [name]: read } = unifyFieldTypes<Record<string, unknown>>({ [name]: value });
      if (read === null || !kinds.includes(typeof read)) fault(JSON.stringify(read));
    }
    lookInside(part, name, place);
  }
}

test('declares every field of an answer with all types that it can receive', () => {
  const border = declarationOf(callsOf('unifyFieldTypes')[0]);
  if (!border || ts.isJSDocSignature(border)) throw new Error('Where has unifyFieldTypes gone?');
  lookAtResults(border);
  expect([...faults], 'Declare what it gets, or give its name another kind in core/api/field-types.ts').toEqual([]);
}, 60_000);
