/*
 * Gathers six of the user's editor preferences into one object under a single token, so that an
 * editor injects one thing instead of six. Each preference is handed on just as it was injected,
 * neither read nor converted here.
 */
import { provide } from "#core/container/injectable.ts";
import {
  editorFontFamilyInjectable,
  editorFontSizeInjectable,
  editorLineNumbersInjectable,
  editorMinimapEnabledInjectable,
  editorMinimapSideInjectable,
  editorTabSizeInjectable,
} from "#settings/user-preferences/contracts.ts";
import { monacoSettingsInjectionToken } from "./contracts.ts";

export const monacoSettingsInjectable = provide(monacoSettingsInjectionToken, (di) => ({
  lineNumbers: di.inject(editorLineNumbersInjectable),
  tabSize: di.inject(editorTabSizeInjectable),
  fontSize: di.inject(editorFontSizeInjectable),
  fontFamily: di.inject(editorFontFamilyInjectable),
  minimapSide: di.inject(editorMinimapSideInjectable),
  minimapEnabled: di.inject(editorMinimapEnabledInjectable),
}));
