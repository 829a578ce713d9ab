import type { ReactNode } from "react";
import { type RenderResult, render } from "vitest-browser-react";
import { type ComponentDi, DiContextProvider } from "#core/container/components/use-inject.ts";

/** Draws into the page under test what a window with this container would show. */
export const renderInWindow = (di: ComponentDi, content: ReactNode): Promise<RenderResult> =>
  render(<DiContextProvider value={di}>{content}</DiContextProvider>);
