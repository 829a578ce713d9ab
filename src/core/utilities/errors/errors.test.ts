/*
 * Checks how errors become text and how they are told apart. The tables feed thrown values of many
 * shapes to the formatters, which follow causes, lists and program output and put known messages
 * into plain words on the way. The last group provokes real failures of a file and of a program,
 * and runs each through all four guards to see which of them accept it.
 */
import { execFile } from "node:child_process";
import { readFile } from "node:fs/promises";
import { promisify } from "node:util";
import { describe, expect, it } from "vitest";
import { formatError, formatManyErrors, formatUnknownError } from "./error-texts.ts";
import {
  createAbortError,
  isAbortError,
  isErrnoException,
  isExecException,
  isExecFileException,
  isRequestError,
  kindOfError,
} from "./errors.ts";

const aborted = createAbortError();
const causedBy = (cause: unknown, message = "some failure") => new Error(message, { cause });
const circular: Record<string, unknown> = {};
// `JSON.stringify` throws on an object that holds itself, which leads `formatObject` to its
// fallback, "[object Object]".
circular.itself = circular;

it.each([
  ["its message", new Error("some failure"), "some failure"],
  [
    "all causes",
    causedBy(causedBy("ENOENT", "no file"), "no kubeconfig"),
    "no kubeconfig: no file: ENOENT",
  ],
  [
    "a cause once that the message quotes",
    causedBy("denied", "2 are left:\ndenied"),
    "2 are left:\ndenied",
  ],
  ["nothing for an abort", causedBy(causedBy(aborted)), ""],
  ["the error output", Object.assign(new Error("exit code 1"), { stderr: "bad flag" }), "bad flag"],
  [
    "the message without output",
    Object.assign(new Error("exit code 1"), { stderr: "" }),
    "exit code 1",
  ],
  [
    "the cause rather than output",
    Object.assign(causedBy("why"), { stderr: "bad flag" }),
    "some failure: why",
  ],
])("formatError writes %s", (_, error, expected) => {
  // The abort lies two causes deep and still empties the whole text, since `formatError` asks
  // `isAbortError` before it writes anything.
  expect(formatError(error)).toBe(expected);
});

it.each([
  [0, ""],
  [false, ""],
  [null, ""],
  ["some text", "some text"],
  [["a", new Error("b"), ["c"]], "a, b, c"],
  [causedBy(new AggregateError([new Error("a"), new Error("b")])), "some failure: a, b"],
  [{ name: "Error", message: "from elsewhere", cause: "why" }, "from elsewhere: why"],
  [{ name: "AbortError" }, '{"name":"AbortError"}'],
  [aborted, ""],
  [{ code: 5 }, '{"code":5}'],
  [circular, "[object Object]"],
  [7n, "7"],
  [Symbol("some"), "Symbol(some)"],
])("formatUnknownError of %o is %j", (error, expected) => {
  // Falsy values give an empty text, even 0 and false. An `AggregateError` without a message of
  // its own is told by the errors it holds, hence "a, b". An object with a name but no message is
  // no `ErrorObject`, so `{ name: "AbortError" }` is written as JSON and not left out.
  expect(formatUnknownError(error)).toBe(expected);
});

it.each([
  ["ENOENT: no such file or directory, open '/notes'", '"/notes": it does not exist (ENOENT)'],
  [
    "EACCES: permission denied, rename '/a' -> '/b'",
    '"/a": you have no permission for it (EACCES)',
  ],
  ["Not saved: ENOSPC: no space left on device, write", "Not saved: the disk is full (ENOSPC)"],
  ["spawn kubelogin ENOENT", 'There is no program "kubelogin" (ENOENT)'],
  [
    "getaddrinfo ENOTFOUND a.corp",
    "There is no server a.corp, or this computer is offline (ENOTFOUND)",
  ],
  [
    "Connect Timeout Error (attempted address: a.corp:443, timeout: 10000ms)",
    "a.corp:443 does not answer",
  ],
  ["connect ECONNREFUSED [::1]:80", "Nobody answers at [::1]:80 (ECONNREFUSED)"],
  ['Nobody handles "some-channel"', "This part of Ostrel does not run now (some-channel)"],
  ["EODD: some oddity, open '/notes'", "EODD: some oddity, open '/notes'"],
  ["ENOENT", "ENOENT"],
])("says %j in plain words, and only once", (message, plain) => {
  const text = formatUnknownError(new Error(message));

  expect(text).toBe(plain);
  // The plain text goes in again as a new message, because a text passes through the translations
  // once more with each error that wraps it. A translation whose result matched a pattern again
  // would fail here.
  expect(formatUnknownError(new Error(text))).toBe(plain);
});

it("formatManyErrors indents every line", () => {
  // The abort error becomes an empty text and is dropped, so it leaves no blank line. The line
  // break within "two\nlines" makes two lines, each with its own indent.
  expect(formatManyErrors([new Error("one"), aborted, new Error("two\nlines")])).toBe(
    "    one\n    two\n    lines",
  );
});

it.each([
  [true, aborted],
  [true, AbortSignal.abort().reason],
  [true, [new Error("other"), aborted]],
  [true, causedBy(causedBy(aborted))],
  [false, new Error("aborted")],
  [false, "AbortError"],
  [false, undefined],
])("isAbortError is %s for %o", (expected, error) => {
  // Lists and chains of causes are searched, but only the `name` of an object counts: neither the
  // message "aborted" nor the bare string "AbortError" is enough.
  expect(isAbortError(error)).toBe(expected);
});

it("kindOfError names errors, and the type of what is none", () => {
  expect([new TypeError("some"), "text", null].map(kindOfError)).toEqual([
    "TypeError",
    "string",
    "object",
  ]);
});

describe("errors from elsewhere", () => {
  const guards = { isErrnoException, isExecException, isExecFileException, isRequestError };
  const kindsOf = (error: unknown) =>
    Object.entries(guards).flatMap(([name, isOfKind]) => (isOfKind(error) ? [name] : []));
  const run = promisify(execFile);
  // Turns a rejection into a value, so that the guards can look at the error itself.
  const caught = (failing: Promise<unknown>) => failing.catch((error: unknown) => error);

  it("are told apart by their properties", async () => {
    const ofFile = await caught(readFile("/no/such/file"));
    // Runs Node itself, so the test needs no other program. The exit code 3 arrives as a number in
    // `code`.
    const ofProgram = await caught(run(process.execPath, ["-e", "process.exit(3)"]));
    const ofRequest = Object.assign(new Error(), { statusCode: 404, code: "NOT_FOUND", path: 1 });

    // The type of `code` separates the first two: a string such as "ENOENT" for the file, the
    // number 3 for the program. Neither has a property that `isRequestError` would find of the
    // wrong type, so that guard accepts both.
    expect(kindsOf(ofFile)).toEqual(["isErrnoException", "isRequestError"]);
    expect(kindsOf(ofProgram)).toEqual(["isExecException", "isRequestError"]);
    expect(kindsOf(ofRequest)).toEqual(["isRequestError"]);
    expect(kindsOf(Object.assign(new Error(), { statusCode: "404" }))).not.toContain(
      "isRequestError",
    );
    // The guards refuse properties of a wrong type, not absent ones, so a bare error passes all
    // four. A match alone therefore doesn't prove that `code` or `statusCode` is there.
    expect(kindsOf(new Error("with none of the properties"))).toEqual(Object.keys(guards));
    expect(kindsOf({ code: "ENOENT" })).toEqual([]);
  });
});
