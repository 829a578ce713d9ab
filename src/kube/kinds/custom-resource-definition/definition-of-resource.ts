/*
 * Declares a lookup from a custom resource to its definition, for a single object or for many.
 */
import { declareIndex } from "../declare-index.ts";
import { customResourceDefinitionStoreInjectionToken } from "./custom-resource-definition.ts";

/** By the object's kind and version. */
export const customResourceDefinitionOfCustomResource = declareIndex({
  id: "custom-resource-definition-of-custom-resource",
  names: ["kind", "apiVersion"],
  stores: [customResourceDefinitionStoreInjectionToken],
  // Undefined when no definition matches, as for kinds built into Kubernetes. The names arrive as
  // one object, which is just what getByObject takes.
  find: ([definitions], object) => definitions.getByObject(object),
});

export const customResourceDefinitionOfCustomResourceInjectionToken =
  customResourceDefinitionOfCustomResource.injectionToken;
export const customResourceDefinitionOfCustomResourceForInjectionToken =
  customResourceDefinitionOfCustomResource.forInjectionToken;
