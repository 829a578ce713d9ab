/*
 * Has the application write its instructions for extension developers into an empty home folder,
 * then tests these files as a reader would use them. Links, package names and exported names are
 * looked up, and the examples are compiled, built and loaded by the application. The tests share
 * the home folder and the examples, which are read once before them. Each test that compiles has
 * its own folder in that home.
 */
import { execFile } from "node:child_process";
import { globSync } from "node:fs";
import { access, mkdir, mkdtemp, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { limitAsync } from "es-toolkit";
import { beforeAll, expect, it, onTestFinished, vi } from "vitest";
import { checkTypes, type Example, installToolkit, readExamples } from "./extension-examples.ts";
import { keepInstalledExtensions } from "./installed-extensions.ts";
import { openApplication } from "./open-application.ts";

// Developers copy what the instructions say. So it is taken from the files that the application has written.

let home: string;
let instructions: string;
/**
 * Filled in `beforeAll`, so it can be used inside tests but not to define one test for each
 * example.
 */
let examples: readonly Example[];

beforeAll(async () => {
  home = await mkdtemp(join(tmpdir(), "ostrel-instructions-"));
  instructions = join(home, ".k8sostrel/extensions/extension-development-instructions");
  const { close } = await openApplication({ home });
  // It is written last.
  await vi.waitFor(() => access(join(instructions, "README.md")), { timeout: 30_000 });
  // The last test opens the application on the same home again, so this run has to be over.
  await close();
  examples = await readExamples(instructions);

  // Vitest calls the returned function after the last test.
  return () => rm(home, { recursive: true, force: true, maxRetries: 5 });
});

it("leads only to instructions and packages that are there", async () => {
  const files = await readdir(instructions);
  const served = Object.keys(
    JSON.parse(await readFile(join(instructions, "extension-dependency-versions.json"), "utf8")),
  );
  const texts = await Promise.all(
    files
      .filter((name) => name.endsWith(".md"))
      .map(async (name) => ({ name, text: await readFile(join(instructions, name), "utf8") })),
  );
  // Collects a sentence for each dead end, so that a failure names the file and what it leads to.
  // Links count if they are a plain file name, as in `[Tables](tables.md)`, and packages if they
  // stand in backticks.
  const missing = texts.flatMap(({ name, text }) => [
    ...Array.from(text.matchAll(/\]\(([\w-]+\.md)\)/g), ([, file = ""]) => file)
      .filter((file) => !files.includes(file))
      .map((file) => `${name} leads to ${file}`),
    ...Array.from(text.matchAll(/`(@k8sostrel\/[\w-]+)`/g), ([, packageName = ""]) => packageName)
      .filter((each) => !served.includes(each) && each !== "@k8sostrel/package-build")
      .map((each) => `${name} names ${each}`),
  ]);

  // Without this, a pattern that no longer finds any examples would let the other tests pass with
  // nothing to check.
  expect(examples.length).toBeGreaterThan(100);
  expect(missing).toEqual([]);
});

it("has examples that one extension can hold together", () => {
  // Only an `id` that ends its line with a comma is found, as in ` id: "one",`.
  const ids = examples.flatMap(({ code }) =>
    Array.from(code.matchAll(/ id: "([^"]+)",$/gm), ([, id]) => id),
  );

  // Keeps every id that has occurred before: of "a", "b", "a" it leaves the second "a", and the
  // failure shows it.
  expect(ids.filter((id, index) => ids.indexOf(id) !== index)).toEqual([]);
});

it("names only what extensions can import", async () => {
  const folder = join(home, "names");
  await mkdir(join(folder, "all/src"), { recursive: true });
  await installToolkit(folder);
  const packages = (await readdir(join(folder, "node_modules/@k8sostrel"))).filter(
    (name) => !["declarations", "package-build", "typescript"].includes(name),
  );
  const texts = await Promise.all(
    (await readdir(instructions))
      .filter((name) => name.endsWith(".md"))
      .map((name) => readFile(join(instructions, name), "utf8")),
  );
  // Looks at the prose alone, as the examples are compiled in another test. By their form, names
  // such as `useSomething` or `somethingInjectionToken` are taken for exports, unless the same
  // text declares them with `const`.
  const names = texts.flatMap((text) =>
    Array.from(
      text
        .replaceAll(/^```[\s\S]*?^```/gm, "")
        .matchAll(
          /\b(?:use[A-Z]|\w+Inject(?:ionToken|able)|\w+(?:Table|Menu|NavigatorItem)Kind\b)\w*/g,
        ),
      ([name]) => name,
    ).filter((name) => !text.includes(`const ${name}`)),
  );
  // Lets the compiler do the lookup. The module lists the names found as values of a type made of
  // all exports of the packages, so a name that no package exports becomes a type error that
  // mentions it.
  await writeFile(
    join(folder, "all/src/names.ts"),
    [
      ...packages.map(
        (name, index) => `import type * as package${index} from "@k8sostrel/${name}";`,
      ),
      `type Name = ${packages.map((_, index) => `keyof typeof package${index}`).join(" | ")};`,
      `export const names: readonly Name[] = ${JSON.stringify([...new Set(names)])};`,
    ].join("\n"),
  );

  expect(await checkTypes(folder)).toBe("");
});

/**
 * The name serves as folder, package name and feature id, so it must be unique among the
 * extensions.
 */
const writeExtension = async (folder: string, name: string, code: string) => {
  await mkdir(join(folder, name, "src"), { recursive: true });
  await writeFile(
    join(folder, name, "package.json"),
    JSON.stringify({ name, version: "1.0.0", main: "./dist/index.js", peerDependencies: served }),
  );
  await writeFile(
    join(folder, name, "src/index.ts"),
    `import { getFeature, registerInjectablesFromModules } from "@k8sostrel/feature-core";
import modules from "./**/*.injectable.(ts|tsx)";

export const feature = getFeature({
  id: "${name}",
  register: (di) => registerInjectablesFromModules(di, modules),
});
`,
  );
  // The ending matters: the entry point registers what its pattern `*.injectable.(ts|tsx)` finds,
  // and would miss the example under another name.
  await writeFile(join(folder, name, "src/example.injectable.tsx"), code);
};

/** Stays outside of what is built, as the application serves it. */
const served = { react: "*", mobx: "*", "mobx-react": "*" };

it("has examples that compile with what npm gets, and load as they stand", async () => {
  const folder = join(home, "examples");
  await mkdir(folder);
  await installToolkit(folder);
  // One instruction can hold several examples, so the index keeps their names apart, as in
  // `tables-0` and `tables-1`.
  const names = examples.map(({ instruction }, index) => `${instruction}-${index}`);
  await Promise.all(
    examples.map(({ code }, index) => writeExtension(folder, names[index] ?? "", code)),
  );
  expect(await checkTypes(folder)).toBe("");

  // Each build is a process of its own, so no more than four run at a time.
  const build = limitAsync(async (name: string) => {
    await promisify(execFile)(
      process.execPath,
      [
        "../node_modules/@k8sostrel/package-build/commands/ostrel-package-build.mjs",
        "--entry-point",
        "./src/index.ts",
      ],
      { cwd: join(folder, name) },
    );
  }, 4);
  await Promise.all(names.map(build));
  const paths = names.map((name) => join(folder, name, "package.json"));
  // Has to come before the application opens, which is to find the extensions as installed.
  await keepInstalledExtensions(home, paths);

  const { close } = await openApplication({ home });
  onTestFinished(close);
  // The home has logs of the earlier run, too. The folder names sort by time, so the last one is
  // the newest. As long as there is nothing to read, the text is empty and the poll goes on.
  const readLog = async () => {
    const [newest = ""] = globSync(join(home, "user-data/logs/*/ostrel-renderer-root-frame.log"))
      .sort()
      .reverse();

    return readFile(newest, "utf8").catch(() => "");
  };
  // Gives the paths that the log does not report yet, so a timeout shows which extensions did not
  // load.
  const findNotInstalled = async () => {
    const log = await readLog();

    return paths.filter((path) => !log.includes(`Installed extension "${path}"`));
  };
  await expect.poll(findNotInstalled, { timeout: 60_000 }).toEqual([]);
  // Being installed is not enough: an example can still fail when it runs or renders, which shows
  // only in the log.
  expect(await readLog()).not.toMatch(/Uncaught error|failed to render|Instant ".*failed/);
});
