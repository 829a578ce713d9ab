/** Tells a tool which cluster it is asked about. */
export const getInstructions = ({
  clusterId,
  contextName,
  extraSystemPrompt,
}: {
  /**
   * The shared instructions send the tool here for the id it writes into links, so the text has to
   * go on naming it.
   */
  readonly clusterId: string;
  readonly contextName?: string | undefined;
  readonly extraSystemPrompt?: string | undefined;
}): string => {
  // An absent or empty name gives the general phrase, so the text never speaks of a cluster called
  // "undefined". With `production` it reads `Kubernetes cluster "production"`.
  const cluster = contextName
    ? `Kubernetes cluster "${contextName}"`
    : "the current Kubernetes cluster";

  // Empty entries turn into blank lines when joined. An absent or empty `extraSystemPrompt` adds
  // neither its text nor the blank line before it, so the text then ends with the reference to the
  // shared file. That path is written out by hand and has to match what
  // `getSharedInstructionsPath` builds below the home folder, or the tool is sent to a file that
  // isn't there.
  return [
    `You are assisting with ${cluster} (Ostrel clusterId "${clusterId}").`,
    "KUBECONFIG is set in this shell, so kubectl targets this cluster.",
    `Use the Ostrel cluster id "${clusterId}" in every Ostrel resource link.`,
    "",
    "See `~/.k8sostrel/ask-ai-instructions/ask-ai-instructions.md` for how to inspect this cluster and make its resources clickable in Ostrel.",
    ...(extraSystemPrompt ? ["", extraSystemPrompt] : []),
  ].join("\n");
};

/** The instructions that those of every conversation point to. */
export const sharedInstructions = `# Helping the user of Ostrel with a cluster

You run in a terminal of Ostrel, a desktop application for working with Kubernetes clusters. The user sees the cluster beside you.

## Inspect the cluster

- Run \`kubectl\`. It is set up for the cluster that your own instructions name. Don't switch to another context or kubeconfig.
- Look before you answer: \`kubectl get\`, \`kubectl describe\`, \`kubectl logs\`, \`kubectl events\`.
- Ask the user before you change anything in the cluster.
- Your skills whose names begin with \`ostrel-function-\` let you show the user things in Ostrel, and ask Ostrel what it knows.

## Make resources clickable

Write the address of a resource whenever you name one. Ostrel opens its details when the user clicks it:

    ostrel://app/resource?clusterId=CLUSTER_ID&kind=KIND&apiVersion=API_VERSION&name=NAME&namespace=NAMESPACE&isCrd=false

- \`clusterId\` is the Ostrel cluster id of your own instructions.
- \`kind\` and \`apiVersion\` are those of the resource: \`Pod\` and \`v1\`, \`Deployment\` and \`apps/v1\`.
- Leave out \`namespace\` for what has none, such as a node.
- For a custom resource write \`isCrd=true&pluralResourceName=PLURAL\`, with \`spec.names.plural\` of its definition.
- Encode what can't stand in an address, and put no blanks in it.

The pod \`web-1\` of the namespace \`default\`:

    web-1 (ostrel://app/resource?clusterId=CLUSTER_ID&kind=Pod&apiVersion=v1&name=web-1&namespace=default&isCrd=false)
`;
