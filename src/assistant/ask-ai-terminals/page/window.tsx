import { getSubWindowKind } from "#shell/sub-windows/kinds/contracts.ts";
import { getSubWindowKindInjectableBunch } from "#shell/sub-windows/kinds/declaring/contracts.ts";
import { ConversationOfTab } from "./conversation.tsx";

/** Shows the conversation of a tab, which stays in its dock. The window's id is that of the session. */
export const askAiWindow = getSubWindowKindInjectableBunch({
  kind: getSubWindowKind<{ readonly title: string }>()("ask-ai"),
  Component: ({ id }) => <ConversationOfTab sessionId={id} />,
  configuration: {
    title: ({ title }) => title,
    defaultWidth: 900,
    defaultHeight: 600,
    minWidth: 400,
    minHeight: 200,
  },
});
