import mobx from "mobx/package.json" with { type: "json" };
import mobxReact from "mobx-react/package.json" with { type: "json" };
import react from "react/package.json" with { type: "json" };
import reactDom from "react-dom/package.json" with { type: "json" };
import zod from "zod/package.json" with { type: "json" };

const of = ({ version }: { readonly version: string }, name: string) => ({ name, version });

// An entry point that is imported by a name of its own has the version of its package.

/** The libraries that extensions share with the application, by what they are imported as. */
export const libraryManifests = {
  mobx: of(mobx, "mobx"),
  mobxReact: of(mobxReact, "mobx-react"),
  react: of(react, "react"),
  reactJsxRuntime: of(react, "react/jsx-runtime"),
  reactJsxDevRuntime: of(react, "react/jsx-dev-runtime"),
  reactDom: of(reactDom, "react-dom"),
  reactDomClient: of(reactDom, "react-dom/client"),
  zod: of(zod, "zod"),
  zodV3: of(zod, "zod/v3"),
  zodV4: of(zod, "zod/v4"),
} as const;
