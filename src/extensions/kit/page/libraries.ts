import * as mobx from "mobx";
import mobxManifest from "mobx/package.json" with { type: "json" };
import * as mobxReact from "mobx-react";
import mobxReactManifest from "mobx-react/package.json" with { type: "json" };
import * as react from "react";
import * as reactJsxDevRuntime from "react/jsx-dev-runtime";
import * as reactJsxRuntime from "react/jsx-runtime";
import reactManifest from "react/package.json" with { type: "json" };
import * as reactDom from "react-dom";
import * as reactDomClient from "react-dom/client";
import reactDomManifest from "react-dom/package.json" with { type: "json" };
import * as zod from "zod";
import zodManifest from "zod/package.json" with { type: "json" };
import * as zodV3 from "zod/v3";
import * as zodV4 from "zod/v4";
import { asExtensionDependency } from "../contracts.ts";

// Libraries that work only with the instance that the application has, and the entry points that they are
// imported by

export const mobxAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: mobxManifest,
  exports: mobx,
});

export const mobxReactAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: mobxReactManifest,
  exports: mobxReact,
});

export const reactAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: reactManifest,
  exports: react,
});

export const reactJsxRuntimeAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: { name: "react/jsx-runtime", version: reactManifest.version },
  exports: reactJsxRuntime,
});

export const reactJsxDevRuntimeAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: { name: "react/jsx-dev-runtime", version: reactManifest.version },
  exports: reactJsxDevRuntime,
});

export const reactDomAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: reactDomManifest,
  exports: reactDom,
});

export const reactDomClientAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: { name: "react-dom/client", version: reactDomManifest.version },
  exports: reactDomClient,
});

export const zodAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: zodManifest,
  exports: zod,
});

export const zodV3AsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: { name: "zod/v3", version: zodManifest.version },
  exports: zodV3,
});

export const zodV4AsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: { name: "zod/v4", version: zodManifest.version },
  exports: zodV4,
});
