import { globSync, readFileSync } from "node:fs";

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
  { helm: {}, dashboards: {}, spaces: {} },
  { assistant: {} },
  { extensions: {} },
  { start: {} },
];

const mayImport = new Map<string, ReadonlySet<string>>();
const below: string[] = [];

for (const floor of floors) {
  for (const [area, { after = [] }] of Object.entries(floor)) {
    mayImport.set(area, new Set([area, ...below, ...after]));
  }

  below.push(...Object.keys(floor));
}

const complaints = globSync("src/*/**/*.{ts,tsx}").flatMap((file) => {
  const area = file.split("/")[1] ?? "";

  if (area === "testing") {
    return [];
  }

  const allowed = mayImport.get(area);

  if (!allowed) {
    return [`${file}: the area "${area}" has no floor in tools/check-floors.ts`];
  }

  const imported = readFileSync(file, "utf8").matchAll(/(?:from|import)\s*\(?\s*"#([^/"]+)\//g);

  return [...imported]
    .map(([, from = ""]) => from)
    .filter((from) => !["testing", "test"].includes(from) && !allowed.has(from))
    .map(
      (from) => `${file}: "${area}" stands below "${from}" or beside it, and can't import from it`,
    );
});

if (complaints.length > 0) {
  console.error(complaints.join("\n"));
  process.exitCode = 1;
}
