import * as mobx from "mobx";
import * as mobxReact from "mobx-react";
import * as reactJsxDevRuntime from "react/jsx-dev-runtime";
import * as reactJsxRuntime from "react/jsx-runtime";
import * as reactDom from "react-dom";
import * as reactDomClient from "react-dom/client";
import * as zod from "zod";
import * as zodV3 from "zod/v3";
import * as zodV4 from "zod/v4";
import { asExtensionDependency } from "../contracts.ts";
import { libraryManifests } from "./library-manifests.ts";
import { reactForExtensions } from "./react-for-extensions.ts";

// Libraries that work only with the instance that the application has, and the entry points that they are
// imported by

export const mobxAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: libraryManifests.mobx,
  exports: mobx,
});

export const mobxReactAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: libraryManifests.mobxReact,
  exports: mobxReact,
});

export const reactAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: libraryManifests.react,
  exports: reactForExtensions,
});

export const reactJsxRuntimeAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: libraryManifests.reactJsxRuntime,
  exports: reactJsxRuntime,
});

export const reactJsxDevRuntimeAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: libraryManifests.reactJsxDevRuntime,
  exports: reactJsxDevRuntime,
});

export const reactDomAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: libraryManifests.reactDom,
  exports: reactDom,
});

export const reactDomClientAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: libraryManifests.reactDomClient,
  exports: reactDomClient,
});

export const zodAsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: libraryManifests.zod,
  exports: zod,
});

export const zodV3AsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: libraryManifests.zodV3,
  exports: zodV3,
});

export const zodV4AsExtensionDependencyInjectable = asExtensionDependency({
  packageJson: libraryManifests.zodV4,
  exports: zodV4,
});
