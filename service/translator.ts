/**
 * Stands in for a translation service: knows a hundred everyday words in the interface's three languages,
 * leaves the others as they are, and marks every result with the language it is meant to be in, so that
 * nobody takes it for the real thing.
 */
const LANGUAGES = ["ru", "en", "ko"] as const;
const WORDS = `
привет|hello|안녕
здравствуйте|good day|안녕하세요
пока|bye|잘 가
спасибо|thanks|고마워
пожалуйста|please|부탁해
извини|sorry|미안해
да|yes|네
нет|no|아니요
хорошо|good|좋아
плохо|bad|나빠
отлично|great|훌륭해
конечно|of course|물론
может|maybe|아마
я|I|나
ты|you|너
он|he|그
она|she|그녀
мы|we|우리
вы|you all|여러분
они|they|그들
мой|my|내
твой|your|네
это|this|이것
что|what|무엇
кто|who|누구
где|where|어디
когда|when|언제
почему|why|왜
как|how|어떻게
сколько|how much|얼마나
здесь|here|여기
там|there|저기
сейчас|now|지금
сегодня|today|오늘
завтра|tomorrow|내일
вчера|yesterday|어제
утро|morning|아침
день|day|낮
вечер|evening|저녁
ночь|night|밤
неделя|week|주
год|year|년
время|time|시간
дом|house|집
город|city|도시
улица|street|거리
работа|work|일
школа|school|학교
друг|friend|친구
друзья|friends|친구들
мама|mom|엄마
папа|dad|아빠
человек|person|사람
люди|people|사람들
кот|cat|고양이
собака|dog|개
вода|water|물
чай|tea|차
кофе|coffee|커피
хлеб|bread|빵
еда|food|음식
обед|lunch|점심
ужин|dinner|저녁 식사
музыка|music|음악
песня|song|노래
фильм|film|영화
книга|book|책
игра|game|게임
телефон|phone|전화
сообщение|message|메시지
письмо|letter|편지
фото|photo|사진
чат|chat|채팅
новый|new|새로운
старый|old|오래된
большой|big|큰
маленький|small|작은
красивый|beautiful|아름다운
быстро|quickly|빨리
медленно|slowly|천천히
хочу|want|원해
люблю|love|사랑해
знаю|know|알아
думаю|think|생각해
иду|going|가고 있어
жду|waiting|기다려
вижу|see|보여
делаешь|doing|하고 있어
дела|things|일들
тебя|you|너를
меня|me|나를
и|and|그리고
или|or|또는
но|but|하지만
не|not|아니
в|in|안에
на|on|위에
с|with|함께
очень|very|매우
ещё|more|더
уже|already|이미
всё|everything|모두
`
  .trim()
  .split("\n")
  .map((line) => line.split("|"));

/** The script of a text gives its language away; the first language of a script counts when nothing else does. */
const SCRIPTS: ReadonlyArray<[RegExp, string[]]> = [
  [/\p{sc=Cyrillic}/gu, ["ru", "uk", "be", "kk", "bg", "sr"]],
  [/\p{sc=Hangul}/gu, ["ko"]],
  [/[\p{sc=Hiragana}\p{sc=Katakana}]/gu, ["ja"]],
  [/\p{sc=Han}/gu, ["zh"]],
  [/\p{sc=Greek}/gu, ["el"]],
  [/\p{sc=Armenian}/gu, ["hy"]],
  [/\p{sc=Georgian}/gu, ["ka"]],
  [/\p{sc=Hebrew}/gu, ["he"]],
  [/\p{sc=Arabic}/gu, ["ar", "fa"]],
  [/\p{sc=Devanagari}/gu, ["hi"]],
  [/\p{sc=Thai}/gu, ["th"]],
];
const LATIN = /\p{sc=Latin}/gu;

/** The language of a text; of two that share a script, the expected one. */
export function languageOf(text: string, expected: readonly string[] = []): string {
  const count = (script: RegExp) => text.match(script)?.length ?? 0;
  const [script, languages] = SCRIPTS.reduce((best, next) => (count(next[0]) > count(best[0]) ? next : best));
  if (count(script) > count(LATIN)) {
    return expected.find((language) => languages.includes(language)) ?? languages[0] ?? "ru";
  }
  const hasOwnScript = (language: string) => SCRIPTS.some(([, known]) => known.includes(language));
  return expected.find((language) => !hasOwnScript(language)) ?? "en";
}

export function translateText(text: string, to: string, from = languageOf(text)): string {
  const source = LANGUAGES.indexOf(from as (typeof LANGUAGES)[number]);
  const target = LANGUAGES.indexOf(to as (typeof LANGUAGES)[number]);
  if (from === to) return text;
  const translated = text.replace(/[\p{L}\p{M}]+/gu, (word) => {
    const found = WORDS.find((entry) => entry[source]?.toLowerCase() === word.toLowerCase())?.[target];
    if (found === undefined) return word;
    const isCapital = word !== word.toLowerCase() && found !== "I";
    return isCapital ? found.charAt(0).toUpperCase() + found.slice(1) : found;
  });
  return `[${to.toUpperCase()}] ${translated}`;
}
