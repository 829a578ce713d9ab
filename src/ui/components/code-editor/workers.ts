// The build turns these addresses into those of the workers' bundles.

export const createEditorWorker = () =>
  new Worker(new URL("./editor.worker.ts", import.meta.url), { type: "module" });

export const createYamlWorker = () =>
  new Worker(new URL("./yaml.worker.ts", import.meta.url), { type: "module" });
