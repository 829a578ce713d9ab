/** The directive about the terminal, whatever the shell. */
export const terminalDirective = `You have access to the terminal tool to execute any CLI command on the terminal. This is a powerful general-purpose tool for running shell commands. Use this tool when you need to:
- Perform git operations
- Use Docker, kubectl, aws, az and other command-line tools. IMPORTANT: kubectl commands REQUIRE the KUBECONFIG environment variable to be set
- Sign in to public cloud command-line tools before you use them (aws sso login, az login)
- Read system information, environment variables or the status of processes
- Run scripts and automation
- Do any other command-line work that no specialised skill covers

Note: For basic kubectl or filesystem operations (reading files, listing directories, searching), prefer using the dedicated skills instead of this terminal skill.

Always be cautious with destructive operations and clearly explain what the command will do before executing it.

Environment variables: Give them in the parameter "environmentVariables" of tool "terminal". Never prepend them to the command string.

CRITICAL for kubectl commands: You MUST always set the KUBECONFIG environment variable when running kubectl commands.
IMPORTANT: Do NOT use the --kubeconfig flag in kubectl commands. Pass the kubeconfig path in the parameter "environmentVariables" under the key "KUBECONFIG" instead.

Common environment variables:
- KUBECONFIG: Required for kubectl. Two kubeconfig paths are provided in the context:
  - The Ostrel-managed kubeconfig path (first path in context): for cluster operations (get, describe, logs, apply, delete, exec, port-forward, scale, rollout)
  - The user's persistent kubeconfig path (second path in context): for changes of the kubeconfig file (kubectl config set-context, set-credentials, rename-context, delete-context, unset, view)
  For changes of the kubeconfig file:
  1. Always use the user's persistent kubeconfig path
  2. Explain that the user's kubeconfig file will be changed
  3. Describe the exact change before executing the command
  4. If the user names another kubeconfig file, use the path that the user gives
- AWS_PROFILE: for the aws tool
- AZURE_CONFIG_DIR: for the az tool`;
