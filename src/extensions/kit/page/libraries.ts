/*
 * Registers the module objects that the application itself has loaded as dependencies of
 * extensions, each with the manifest of the name it is imported by. React goes in as the wrapped
 * reactForExtensions instead of the plain module.
 */
import * as mobx from "mobx";
import * as mobxReact from "mobx-react";
import * as reactJsxDevRuntime from "react/jsx-dev-runtime";
import * as reactJsxRuntime from "react/jsx-runtime";
import * as reactDom from "react-dom";
import * as reactDomClient from "react-dom/client";
import * as zod from "zod";
import * as zodV3 from "zod/v3";
import * as zodV4 from "zod/v4";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { asExtensionDependency } from "../contracts.ts";
import { libraryManifests } from "./library-manifests.ts";
import { reactForExtensions } from "./react-for-extensions.ts";

/**
 * Typed by the keys of the manifests, so a manifest without a module here does not compile, and
 * the lookup by name below finds one.
 */
const libraries: Readonly<Record<keyof typeof libraryManifests, object>> = {
  mobx,
  mobxReact,
  react: reactForExtensions,
  reactJsxRuntime,
  reactJsxDevRuntime,
  reactDom,
  reactDomClient,
  zod,
  zodV3,
  zodV4,
};

/** The libraries that work only with the instance that the application has. */
export const librariesAsExtensionDependencies = getInjectableBunch(
  Object.entries(libraryManifests).map(([name, packageJson]) =>
    asExtensionDependency({
      packageJson,
      exports: libraries[name as keyof typeof libraryManifests],
    }),
  ),
);
