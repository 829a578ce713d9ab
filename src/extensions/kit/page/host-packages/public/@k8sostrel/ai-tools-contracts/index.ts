export {
  shellQuote,
  shellQuoteByFamily,
  windowsShellQuote,
} from "#core/utilities/shells/shell-quoting.ts";
export * from "#workspace/ai-tools/commands/contracts.ts";
export * from "#workspace/ai-tools/contracts.ts";
export * from "#workspace/ai-tools/declaring/contracts.ts";
