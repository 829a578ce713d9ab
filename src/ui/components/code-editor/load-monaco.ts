import { useEffect, useState } from "react";
import { createEditorWorker } from "./workers.ts";

export type Monaco = typeof import("./monaco.ts");

let loaded: Monaco | undefined;
let loading: Promise<Monaco> | undefined;

const loadMonaco = () => {
  loading ??= (async () => {
    Object.assign(globalThis, { MonacoEnvironment: { getWorker: createEditorWorker } });
    loaded = await import("./monaco.ts");
    const { editor, KeyCode, KeyMod } = loaded;
    // These are the window's. The editor would wait for a second key, and take what follows for text.
    editor.addKeybindingRules([{ keybinding: KeyMod.CtrlCmd | KeyCode.KeyK, command: null }]);

    return loaded;
  })();

  return loading;
};

/** The editor, if any text has been shown yet. */
export const getLoadedMonaco = () => loaded;

/** The editor, as soon as it is loaded. */
export const useMonaco = (): Monaco | undefined => {
  const [monaco, setMonaco] = useState(() => loaded);

  useEffect(() => {
    if (!monaco) {
      // A failure is reported as nobody handles it.
      void loadMonaco().then(setMonaco);
    }
  }, [monaco]);

  return monaco;
};
