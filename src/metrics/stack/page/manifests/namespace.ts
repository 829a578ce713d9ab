/*
 * Makes the namespace of the stack and notes the installed version in its annotations.
 */
import type { TemplateFile } from "#kube/manifests/contracts.ts";

export const namespace: TemplateFile = {
  filePath: "01-namespace.yml.hb",
  contents: `
apiVersion: v1
kind: Namespace
metadata:
  name: ostrel-metrics
  annotations:
    extensionVersion: "{{version}}"
`,
};
