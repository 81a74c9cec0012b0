/*
 * Holds the words of the report page for each language of the shell. The whole table is written
 * into the page as JSON, so its values must stay plain strings. The page's script picks one entry
 * by the `lang` of its address, and a language added to `ShellLang` won't compile until it has an
 * entry here.
 */
import type { ShellLang } from "../shell";

interface ReportTexts {
  heading: string;
  hint: string;
  placeholder: string;
  send: string;
  reload: string;
  sending: string;
  ok: string;
  /**
   * Shown when a server answers 401 and the session can't be renewed.
   */
  noauth: string;
  /**
   * The error is put right behind it, as in `Failed to send: HTTP 404`, so it ends with a space.
   */
  fail: string;
}

/** Apart from the shell's dictionary: the page carries all three languages with it. */
export const REPORT_TEXTS: Record<ShellLang, ReportTexts> = {
  ru: {
    heading: "Отправить отчёт об ошибке",
    hint: "Окно OVK не отвечает. Отправим разработчику журнал приложения — можно написать, что случилось (необязательно).",
    placeholder: "Что произошло?",
    send: "Отправить",
    reload: "Перезагрузить окно",
    sending: "Отправляю…",
    ok: "Отправлено, спасибо!",
    noauth: "Не удалось: нужен вход в OVK.",
    fail: "Не удалось отправить: ",
  },
  en: {
    heading: "Send a bug report",
    hint: "The OVK window is not responding. We'll send the app log to the developer — you can describe what happened (optional).",
    placeholder: "What happened?",
    send: "Send",
    reload: "Reload window",
    sending: "Sending…",
    ok: "Sent, thank you!",
    noauth: "Failed: please sign in to OVK.",
    fail: "Failed to send: ",
  },
  ko: {
    heading: "오류 보고 보내기",
    hint: "OVK 창이 응답하지 않습니다. 앱 로그를 개발자에게 보낼게요 — 무슨 일이 있었는지 적어도 돼요(선택).",
    placeholder: "무슨 일이 있었나요?",
    send: "보내기",
    reload: "창 새로고침",
    sending: "보내는 중…",
    ok: "보냈어요, 고마워요!",
    noauth: "실패: OVK에 로그인해야 해요.",
    fail: "보내기 실패: ",
  },
};
