/*
 * Reads the imports of the source files under `src` as text, and fails when areas or packages
 * depend on each other against the rules. `importsByFile` feeds both checks: one compares areas
 * with the floors they stand on, the other follows imports between packages until one leads back
 * to itself. Their complaints are printed together, and any complaint makes the exit code 1.
 */
import { globSync, readFileSync } from "node:fs";
import { dirname, join } from "node:path";

// Which area may import from which: from itself, from all floors below, and from what stands before it
// on its own floor where `after` says so.
const floors: readonly Readonly<Record<string, { readonly after?: readonly string[] }>>[] = [
  { desktop: {}, core: { after: ["desktop"] } },
  { storage: {}, settings: { after: ["storage"] } },
  { kube: {}, ui: {} },
  { shell: {} },
  { workspace: {} },
  { catalog: {} },
  { resources: {} },
  { account: {}, terminal: { after: ["account"] }, metrics: {}, clouds: {} },
  { helm: {}, dashboards: { after: ["helm"] }, spaces: {} },
  { assistant: {} },
  { extensions: {} },
  { start: {} },
];

const areaOf = (file: string) => file.split("/")[1] ?? "";

const isTest = (file: string) =>
  areaOf(file) === "testing" || /\.(?:test|bench|fixture)\./.test(file);

/** The files that each file imports, but for libraries and what only tests know. */
const importsByFile = new Map(
  globSync("src/*/**/*.{ts,tsx}")
    .filter((file) => areaOf(file) !== "testing")
    .map((file) => {
      const specifiers = readFileSync(file, "utf8").matchAll(
        /(?:from|import)\s*\(?\s*"(#[^"/]+\/[^"]+|\.[^"]+)"/g,
      );
      // Both forms become paths from the root: "#core/a/b.ts" gives "src/core/a/b.ts", and
      // "./x.ts" in "src/kube/page/y.ts" gives "src/kube/page/x.ts".
      const imported = Array.from(specifiers, ([, specifier = ""]) =>
        specifier.startsWith("#") ? `src/${specifier.slice(1)}` : join(dirname(file), specifier),
      );

      return [
        file,
        imported.filter(
          (path) => path.startsWith("src/") && !isTest(path) && !path.startsWith("src/test/"),
        ),
      ] as const;
    }),
);

const mayImport = new Map<string, ReadonlySet<string>>();
const below: string[] = [];

for (const floor of floors) {
  for (const [area, { after = [] }] of Object.entries(floor)) {
    // `below` grows only after the whole floor is done, so neighbours stay out unless `after`
    // names them: `settings` gets itself, `desktop`, `core` and `storage`, while `kube` doesn't
    // get `ui`.
    mayImport.set(area, new Set([area, ...below, ...after]));
  }

  below.push(...Object.keys(floor));
}

const getComplaintsOfFloors = () =>
  Array.from(importsByFile).flatMap(([file, imported]) => {
    const area = areaOf(file);
    const allowed = mayImport.get(area);

    if (!allowed) {
      // A new folder in `src` fails here until it is given a floor.
      return [`${file}: the area "${area}" has no floor in tools/check-floors.ts`];
    }

    return imported
      .map(areaOf)
      .filter((from) => !allowed.has(from))
      .map(
        (from) =>
          `${file}: "${area}" stands below "${from}" or beside it, and can't import from it`,
      );
  });

/** A package is a folder with a `contracts.ts`, and all that is below it. */
const packages = new Set(
  Array.from(importsByFile.keys())
    .filter((file) => file.endsWith("/contracts.ts"))
    .map((file) => dirname(file).replace(/\/(?:main|page)$/, "")),
);

const packageOf = (file: string): string | undefined => {
  const folder = dirname(file);

  // The parent is asked first, so the outermost package wins, and a package nested in another
  // counts as part of it. Paths must be relative, for the recursion ends at ".".
  return folder === "."
    ? undefined
    : (packageOf(folder) ?? (packages.has(folder) ? folder : undefined));
};

/** An area's list of its features knows all its packages, and none of them knows it. */
const isListOfFeatures = (file: string) => /^src\/[^/]+\/(?:main|page)\/feature\.ts$/.test(file);

const getComplaintsOfCircles = () => {
  // The outer key is the package that imports, the inner one what it imports, and the value the
  // last file seen doing so.
  const importedBy = new Map<string, Map<string, string>>();

  for (const [file, imported] of importsByFile) {
    const importing = packageOf(file);

    if (!importing || isTest(file) || isListOfFeatures(file)) {
      continue;
    }

    for (const path of imported) {
      const from = packageOf(path);

      if (from && from !== importing) {
        importedBy.set(importing, (importedBy.get(importing) ?? new Map()).set(from, file));
      }
    }
  }

  const done = new Set<string>();

  const findCircle = (start: string, path: readonly string[]): string | undefined => {
    const index = path.indexOf(start);

    if (index >= 0) {
      // What merely led to the circle is cut off: with the path x, a, b and `start` a, it is a, b,
      // a.
      const circle = [...path.slice(index), start];
      const files = circle
        .slice(1)
        .map((to, place) => importedBy.get(circle[place] ?? "")?.get(to));

      return `${circle.join(" -> ")}: packages can't import each other in a circle. It runs through ${files.join(", ")}`;
    }

    if (done.has(start)) {
      return undefined;
    }

    for (const next of importedBy.get(start)?.keys() ?? []) {
      const found = findCircle(next, [...path, start]);

      if (found) {
        return found;
      }
    }

    // Marked only once nothing reachable from it closes a circle, so later starts needn't walk it
    // again.
    done.add(start);

    return undefined;
  };

  // Only the first circle is told; others show up once it is gone.
  return Array.from(packages, (start) => findCircle(start, [])).find((found) => found) ?? [];
};

const complaints = [getComplaintsOfFloors(), getComplaintsOfCircles()].flat();

if (complaints.length > 0) {
  console.error(complaints.join("\n"));
  process.exitCode = 1;
}
