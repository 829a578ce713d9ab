/*
 * Pins how YAML is read, written and changed in place. Reading has to give the values that
 * Kubernetes tools see, writing has to quote what they would misread, and rewriting has to leave
 * the comments of unchanged parts alone. Outcomes come back as Results, so failures are compared
 * as values too.
 */
import { expect, it } from "vitest";
import { result } from "#core/utilities/results/result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { YamlException, yaml } from "./yaml.ts";

it("reads one document, or all", () => {
  expect(yaml.parse("a: 1")).toEqual(result.ok({ a: 1 }));
  expect(yaml.parseAll("a: 1\n---\nb: 2\n---\nc")).toEqual(result.ok([{ a: 1 }, { b: 2 }, "c"]));
  expect(yaml.parseAll("# nothing\n")).toEqual(result.ok([]));
});

// An unclosed list, a repeated key, and a sound document followed by a broken one: a single bad
// document fails the whole text.
it.each(["a: [", "a: 1\na: 2", "a: 1\n---\n- b\nc"])("gives an error for %j", (text) => {
  expect(yaml.parse(text)).toEqual(result.error(expect.any(YamlException)));
  expect(yaml.parseAll(text)).toEqual(result.error(expect.any(YamlException)));
});

it("reads values as the tools of Kubernetes do", () => {
  // The mode is octal, 4 * 64 = 256, and reaches `file` through the merge key. The date stays a
  // text.
  const manifest = "base: &base { mode: 0400 }\nfile:\n  <<: *base\n  date: 2027-01-31";

  expect(yaml.parse(manifest)).toEqual(
    result.ok({ base: { mode: 256 }, file: { mode: 256, date: "2027-01-31" } }),
  );
});

it.each([
  ["no", false],
  ["On", true],
  ["y", true],
  ["nO", "nO"],
  ["012", 10],
  ["-0b11", -3],
  ["0X1f", 31],
  ["08", 8],
  ["0b12", "0b12"],
  ["1_000", 1000],
  ["1_0.5", 10.5],
  ["12:30", "12:30"],
  ["_1", "_1"],
  ["!!str no", "no"],
])("reads %s as helm does", (text, value) => {
  expect(yaml.parse(text)).toEqual(result.ok(value));

  // A text that would be read as a number or a truth value has to be quoted when written, or it
  // would come back as another type.
  if (typeof value !== "string") {
    expect(yaml.stringify(text)).toEqual(result.ok(`"${text}"\n`));
  }
});

it("keeps whole numbers exact that JavaScript rounds", () => {
  // The id is 2 ** 53 + 1, which a JavaScript number can't hold, so it is read as a bigint.
  const text = "id: 9007199254740993 # of an account\nsize: -18014398509481985\n";
  const value = { id: 9007199254740993n, size: -18014398509481985n };

  expect(yaml.parse(text)).toEqual(result.ok(value));
  expect(yaml.parse(unwrapResult(yaml.stringify(value)))).toEqual(result.ok(value));
  expect(yaml.rewrite(text, { ...value, size: 9007199254740995n })).toEqual(
    result.ok("id: 9007199254740993 # of an account\nsize: 9007199254740995\n"),
  );
});

it("writes values as the tools of Kubernetes read them", () => {
  // The same object is used twice, and has to be written out twice rather than as an anchor and an
  // alias.
  const shared = { answer: "yes", port: "0400", time: "12:30:45", year: 2027, on: true };

  expect(yaml.stringify({ first: shared, second: shared })).toEqual(
    result.ok(
      ["first", "second"]
        .map((key) =>
          [
            `${key}:`,
            '  answer: "yes"',
            '  port: "0400"',
            '  time: "12:30:45"',
            "  year: 2027",
            '  "on": true\n',
          ].join("\n"),
        )
        .join(""),
    ),
  );
  expect(yaml.stringify(["a b"], { defaultStringType: "QUOTE_DOUBLE" })).toEqual(
    result.ok('- "a b"\n'),
  );
});

it("gives a text another content, and keeps the comments of what stays", () => {
  const text = "# of all\na: 1 # one\nb:\n  # no list\n  c: [1]\n  d: 2\ne: 3\n";

  // The list under `c` differs, so it is replaced by a new node and loses its one-line form, while
  // the comment above its key stays.
  expect(yaml.rewrite(text, { a: 1, b: { c: [1, 2], d: 2 }, f: "no" })).toEqual(
    result.ok('# of all\na: 1 # one\nb:\n  # no list\n  c:\n    - 1\n    - 2\n  d: 2\nf: "no"\n'),
  );
});
