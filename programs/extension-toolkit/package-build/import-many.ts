/*
 * Turns imports that contain a `*` into modules that esbuild gets as text. Such an import goes
 * through `onResolve` into the "many" namespace, where `findFiles` lists the folder and the loader
 * writes one import for each file, plus a default list of them all. Those imports resolve as
 * ordinary files, so a stylesheet among them reaches the second loader, which bundles its CSS and
 * wraps it with `asStylesheet`.
 */
import { readdirSync, readFileSync } from "node:fs";
import { dirname, join, relative } from "node:path";
import type { Plugin } from "esbuild";

const toExpressionPart: Readonly<Record<string, string>> = { "**/": "(?:.*/)?", "*": "[^/]*" };

/** Stands beside the toolkit, where only extensions with such stylesheets load it. */
const compiler: string = "sass";

/** Understands `**`, `*`, `(one|other)`, and `!(not this)` before a dot. */
export const toExpression = (pattern: string): RegExp =>
  new RegExp(
    `^${pattern.replaceAll(/!\(([^)]*)\)|\*\*\/|\*|\./g, (part, not?: string) =>
      not === undefined
        ? (toExpressionPart[part] ?? "\\.")
        : `(?!(?:${not.replaceAll("*", "[^/]*")})\\.)[^/]*`,
    )}$`,
  );

const findFiles = (folder: string, pattern: string) => {
  // The listed paths have no `./` in front, so the pattern must lose its own. `./a/b*.ts` becomes
  // `^a/b[^/]*\.ts$`, which finds `a/b1.ts` but not `a/b/c.ts`.
  const expression = toExpression(pattern.replace(/^\.\//, ""));

  return readdirSync(folder, { recursive: true, encoding: "utf8" })
    .map((path) => path.replaceAll("\\", "/"))
    .filter((path) => expression.test(path))
    .sort();
};

/**
 * Lets `import modules from "./**\/*.injectable.(ts|tsx)"` give the list of all modules that match. A stylesheet
 * becomes a module whose injectable brings it into the page.
 */
export const importMany = (packageName: string): Plugin => ({
  name: "import-many",
  setup: ({ onLoad, onResolve, esbuild }) => {
    onResolve({ filter: /^\..*\*/ }, ({ path, resolveDir }) => ({
      path: join(resolveDir, path),
      namespace: "many",
      pluginData: { folder: resolveDir, pattern: path },
      watchDirs: [resolveDir],
    }));
    onLoad({ filter: /./, namespace: "many" }, ({ pluginData: { folder, pattern } }) => {
      const files = findFiles(folder, pattern);
      const imports = files.map(
        (file, index) => `import * as module${index} from ${JSON.stringify(`./${file}`)};`,
      );

      // Without a match, the list is empty and the import still works.
      return {
        contents: `${imports.join("\n")}\nexport default [${files.map((_, index) => `module${index}`).join()}];`,
        resolveDir: folder,
      };
    });
    onLoad({ filter: /\.s?css$/ }, async ({ path }) => {
      const source = path.endsWith(".scss")
        ? (await import(compiler)).compile(path).css
        : readFileSync(path, "utf8");
      // This build has no plugins, so the CSS isn't turned into a module again. Relative addresses
      // in it resolve from the stylesheet's folder.
      const { outputFiles } = await esbuild.build({
        stdin: { contents: source, loader: "css", resolveDir: dirname(path) },
        bundle: true,
        write: false,
        loader: { ".svg": "dataurl", ".png": "dataurl", ".woff2": "dataurl" },
      });
      // In a package `a`, `src/x.scss` below the working folder gets the id `a/src/x.scss`, with
      // the same slashes on Windows.
      const stylesheet = {
        id: `${packageName}/${relative(process.cwd(), path).replaceAll("\\", "/")}`,
        css: outputFiles[0]?.text,
      };

      return {
        contents: `import { asStylesheet } from "@k8sostrel/stylesheet-contracts";
export const stylesheetInjectable = asStylesheet(${JSON.stringify(stylesheet)});`,
        resolveDir: dirname(path),
        loader: "js",
      };
    });
  },
});
