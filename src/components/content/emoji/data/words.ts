// written by scripts/assets/emoji.mjs
/**
 * Name and search words in Russian, English and Korean, a line for each emoji of the list that is no variant in
 * another skin tone.
 */
// not shown: search words
export const EMOJI_WORDS = `
широко улыбается;лицо радость смех счастье улыбка|grinning face;cheerful cheery face grin grinning happy laugh nice smile smiling teeth|활짝 웃는 얼굴;미소 발랄함 스마일 얼굴 웃음 치아 행복 환호
смеется;весело лицо радость рот смех улыбка|grinning face with big eyes;awesome big eyes face grin grinning happy mouth open smile smiling teeth yay|눈을 크게 뜨고 웃는 얼굴;미소 스마일 얼굴 예이 웃고 있는 입 입 벌리고 웃는 얼굴 좋아 치아 행복
смеется с закрытыми глазами;глаза закрытые лицо радость смеется смех смеяться улыбка|grinning face with smiling eyes;eye eyes face grin grinning happy laugh lol mouth open smile smiling|미소 짓는 눈으로 활짝 웃는 얼굴;ㅎㅎ 눈 눈웃음 지으며 활짝 웃는 얼굴 미소 스마일 얼굴 웃음 입 입 벌리고 웃는 눈웃음 얼굴 행복 활짝 웃는
светится от счастья;весело глаза зубы лицо ржать смех счастье улыбка ухмылка широкая|beaming face with smiling eyes;beaming eye eyes face grin grinning happy nice smile smiling teeth|미소 짓는 눈으로 웃는 얼굴;나이스 눈 눈웃음 눈웃음 짓는 웃는 얼굴 미소 스마일 얼굴 치아 행복
смеется с прищуренными глазами;глаза закрытые лол радость смех смешно угораю улыбка ха-ха хохот|grinning squinting face;closed eyes face grinning haha hahaha happy laugh lol mouth open rofl smile smiling squinting|눈웃음짓는 얼굴;ㅋㅋㅋ ㅎㅎㅎ 눈 감고 미소 눈 감고 웃는 얼굴 눈웃음 지으며 입 벌리고 웃는 얼굴 눈웃음 짓는 얼굴 만족 벌린 얼굴 웃음 입 벌리고 미소 하하하
нервно смеется;лол нервный облегчение открытый пот рот смех стресс улыбка широкая|grinning face with sweat;cold dejected excited face grinning mouth nervous open smile smiling stress stressed sweat|땀 흘리며 웃는 얼굴;긴장 낙담한 땀 미소 벌린 스마일 스트레스 식은땀 얼굴 웃고 있지만 당황한 얼굴 웃고 있지만 당황해서 땀 흘리는 얼굴
катается со смеху;глаза катаюсь плач пол ржака ржач слезы умора ха-ха хохот|rolling on the floor laughing;crying face floor funny haha happy hehe hilarious joy laugh lmao lol rofl roflmao rolling tear|바닥을 구르며 웃는 얼굴;ㅋㅋㅋ ㅎㅎㅎ 구르기 눈물나게 웃긴 데굴데굴 빵 터짐 얼굴 완전 재미있는 웃음 하하 행복
смеется до слез;глаза лол плач ржака ржач ржунимагу слезы смешно умора ха-ха|face with tears of joy;crying face feels funny haha happy hehe hilarious joy laugh lmao lol rofl roflmao tear|기쁨의 눈물을 흘리는 얼굴;ㅎㅎ 너무 웃겨서 눈물 너무 웃기는 눈물 스마일 얼굴 울면서 웃음 웃음 하하 행복 헤헤
слегка улыбается;легкая лицо радость смайлик улыбка|slightly smiling face;face happy slightly smile smiling|살짝 미소 짓는 얼굴;미소 스마일 얼굴 행복
вверх тормашками;вверх ногами перевернутый смайлик тормашками улыбка|upside-down face;face hehe smile upside-down|거꾸로 된 얼굴;뒤집힘 미소 얼굴 위아래 헤헤
тает;грустная жара жарко лол нежность печальная плавится растаять таю улыбка|melting face;disappear dissolve embarrassed face haha heat hot liquid lol melt melting sarcasm sarcastic|녹아 내리는 얼굴;녹는 녹다 녹아내리는 당황한 더운 뜨거운 부끄러운 비웃는 열기 하하하 핫
подмигивает;глаз договорились ироничная легкая окей улыбка флирт хорошо шутка|winking face;face flirt heartbreaker sexy slide tease wink winking winks|윙크하는 얼굴;놀림 섹시 얼굴 윙크 유혹
довольно улыбается;глаза довольный закрытые краснеть легкая радость румянец улыбка щеки|smiling face with smiling eyes;blush eye eyes face glad satisfied smile smiling|미소 짓는 눈으로 살짝 웃는 얼굴;기쁨 눈 눈웃음 눈웃음 지으며 웃는 얼굴 만족 미소 발그레 스마일 얼굴 웃는 얼굴
с нимбом;ангел глаза добрый закрытые легкая невинная нимб улыбка|smiling face with halo;angel angelic angels blessed face fairy fairytale fantasy halo happy innocent peaceful smile smiling spirit tale|후광이 비치는 웃는 얼굴;동화 미소 순수한 스마일 얼굴 웃는 얼굴 웃는 얼굴 천사 천사같은 천사고리가 있는 얼굴
улыбающееся лицо с сердечками;люблю любовь нежность обожаю радость романтика румянец сердечки улыбка чувства|smiling face with hearts;3 adore crush face heart hearts ily love romance smile smiling you|하트와 함께 웃는 얼굴;반한 사랑에 빠진 사랑에 빠진 얼굴 사랑하는 사랑해 스마일 하트 하트 3개와 함께 웃는 얼굴
влюбленное лицо;без ума вау влюбленность восторг глаза люблю обожаю сердечки чувства|smiling face with heart-eyes;143 bae eye face feels heart-eyes hearts ily kisses love romance romantic smile xoxo|하트 눈 얼굴;느낌 로맨틱 뽀뽀 사랑 사랑해 스마일 얼굴 하트 하트 뿅뿅 얼굴
звезды в глазах;вау глаза звезда звездный звезды обалдеть радость супер улыбка широкая|star-struck;excited eyes face grinning smile star starry-eyed wow|반한 얼굴;반짝이는 눈으로 미소짓는 별 눈 별 모양의 눈 신나는 와우
воздушный поцелуй;воздушный губы комплимент любовь подмигивание поцелуй сердечко скучаю флирт чмок|face blowing a kiss;adorbs bae blowing face flirt heart ily kiss love lover miss muah romantic smooch xoxo you|키스를 보내는 얼굴;로맨틱 뽀뽀 사랑 사랑스러움 사랑하는 사람 얼굴 연인 키스 키스를 날리는 얼굴 하트
целует;люблю любовь нежность поцелуй романтика скучаю флирт чмок|kissing face;143 date dating face flirt ily kiss love smooch smooches xoxo you|키스하는 얼굴;데이트 뽀뽀 사랑 사랑해 얼굴 연애 입술을 내민 얼굴 키스
улыбается;довольный окей радость румянец смайлик счастье улыбка хорошо|smiling face;face happy outlined relaxed smile smiling|웃는 얼굴;미소 스마일 얼굴 웃음 웃음 짓는 얼굴 편안한 행복
целует с закрытыми глазами;глаза закрытые поцелуй румянец флирт целовать чмок|kissing face with closed eyes;143 bae blush closed date dating eye eyes face flirt ily kisses kissing smooches xoxo|눈을 감은 채로 키스하는 얼굴;감은 눈 데이트 발그레 뽀뽀 사랑해 얼굴 연애 연인 키스
счастливый поцелуй;глаза лицо любовь поцелуй свидание улыбка флирт чмок|kissing face with smiling eyes;143 closed date dating eye eyes face flirt ily kiss kisses kissing love night smile smiling|미소 짓는 눈으로 키스하는 얼굴;감은 눈 데이트 뽀뽀 사랑 스마일 얼굴 연애 웃으면서 뽀뽀하는 얼굴 키스
улыбающееся лицо со слезой;боль гордость лицо облегчение признательность радость слеза трогательный улыбка умиление|smiling face with tear;face glad grateful happy joy pain proud relieved smile smiley smiling tear touched|눈물 흘리며 웃는 얼굴;감동 감사 고통 긍지 눈물 미소 안도 자랑 행복
вкусно;вкус еда лицо объедение отлично смаковать язык|face savoring food;delicious eat face food full hungry savor smile smiling tasty um yum yummy|맛있는 음식을 음미하는 얼굴;냠냠 맛있어 맛있어하는 얼굴 미소 배고픈 배부른 얼굴 음 음미 음식
показывает язык;вот высунуть забавно показывает смешно улыбка ха шутка язык|face with tongue;awesome cool face nice party stuck-out sweet tongue|혀를 내민 얼굴;달콤 대단해 메롱하는 얼굴 얼굴 파티 혀
показывает язык и подмигивает;весело глаз забавно подмигнуть показать розыгрыш улыбка ха-ха шутка язык|winking face with tongue;crazy epic eye face funny joke loopy nutty party stuck-out tongue wacky weirdo wink winking yolo|윙크하면서 혀를 내민 얼굴;괴짜 농담 약간 정신이 나간 얼굴 열광하는 욜로 윙크 윙크하면서 메롱하는 얼굴 이상한 재미있는 혀
сумасшедшее лицо;крейзи показать псих сдвиг сошел сумасшедший ума фазе чокнуться язык|zany face;crazy eye eyes face goofy large small zany|괴짜 얼굴;괴짜 눈 엉뚱한 얼굴 익살스러운 얼굴 장난스러운 눈 정신이 나간 환한 미소
морщится и показывает язык;бе гадость жмуриться омг отвращение показать противно ужас фу язык|squinting face with tongue;closed eye eyes face gross horrible omg squinting stuck-out taste tongue whatever yolo|눈을 감고 메롱하는 얼굴;끔찍한 눈 눈을 감고 혀를 내민 얼굴 맙소사 맛 아무거나 얼굴 역겨운 오마이갓 욜로 혀
деньги в глазах;баксы богатый выиграть деньги джекпот доллары лотерея мани счастливчик язык|money-mouth face;face money money-mouth mouth paid|돈 모양의 입이 있는 얼굴;계산한 돈 얼굴 욕심 입 입에 돈을 물고 있는 얼굴 탐욕
обнимает;встречи обнимашки объятия пока привет радость руки румянец увидимся улыбка|smiling face with open hands;face hands hug hugging open smiling|포옹하고 있는 얼굴;반가워하는 얼굴 손 얼굴 포옹 환영
прикрывает рот рукой;лишнее ляпнуть посмеиваться проговорился секрет смешок сюрприз тайна упс хи|face with hand over mouth;face giggle giggling hand mouth oops realization secret shock sudden surprise whoops|손으로 입을 가린 얼굴;갑자기 깨달은 비밀 앗 웁스 입을 가리고 웃는 얼굴 충격 큭큭거리는
прикрывает рот рукой с открытыми глазами;изумление испуг недоверие смущение страх удивление шок|face with open eyes and hand over mouth;amazement awe disbelief embarrass eyes face gasp hand mouth omg open over quiet scared shock surprise|눈을 뜨고 손으로 입을 가린 얼굴;감탄 깜짝 놀란 얼굴 놀람 당황 믿기지 않음 서프라이즈 쇼킹 오마이갓 충격
подсматривает;глаз интересно испуг рука румянец стесняюсь страх тайно украдкой|face with peeking eye;captivated embarrass eye face hide hiding peek peeking peep scared shy stare|한쪽 눈을 가리고 훔쳐보는 얼굴;당황 매료됨 몰래 보는 무서운 부끄러운 빤히 쳐다보기 숨은 훔쳐보기
тс-с-с;говори закрой никому секрет тайна тихо тсс узнает услышать шепот|shushing face;face quiet shh shush shushing|쉿 하는 얼굴;쉿 조용
думает;думаю знаю интересно мозгами озадачен пораскинуть размышлять сложно трудно хм|thinking face;chin consider face hmm ponder pondering thinking wondering|생각하는 얼굴;고려해서 곰곰히 생각 중 생각에 잠긴 얼굴 얼굴 음 턱
воинское приветствие;да есть окей отдать приветствие приказ сделаю точно хорошо честь|saluting face;face good luck ma’am ok respect salute saluting sir troops yes|경례하는 얼굴;경례 군대 굿 럭 네 알았어 응 인사 존경 행운을 빌어 화창
рот на замке;говори замке могила молния никому рот секрет скажу тайна|zipper-mouth face;face keep mouth quiet secret shut zip zipper zipper-mouth|지퍼로 입을 잠근 얼굴;말하지 마 비밀 비밀 지켜 얼굴 입 입 다문 지퍼
не верит;быть верю может не недоверие подозрение правда скептик сомневаюсь хм|face with raised eyebrow;disapproval disbelief distrust emoji eyebrow face hmm mild raised skeptic skeptical skepticism surprise what|눈썹을 치켜올린 얼굴;못마땅한 믿을 수 없는 불신 의심 의심하는 얼굴 회의적인
все равно;безразличие незаинтересованный равнодушие скептик скучно усталость эмоций|neutral face;awkward blank deadpan expressionless face fine jealous meh neutral oh shade straight unamused unhappy unimpressed whatever|덤덤한 얼굴;감동 없는 나쁜 무표정한 부러운 얼굴 오 웃음기없는 정색하는 얼굴 죽음 질투
без эмоций;безразличие надоело незаинтересованный нет ничего совсем спать усталость эмоций|expressionless face;awkward dead expressionless face fine inexpressive jealous meh not oh omg straight uh unhappy unimpressed whatever|무표정한 얼굴;감정없는 나쁜 무표정한 뭐든지 부러운 불행 악 어색한 얼굴 오 죽음 표정 없는 얼굴
лицо без рта;молчание немой нет рыба секрет слов тайна тихо тишина тсс|face without mouth;awkward blank expressionless face mouth mouthless mute quiet secret silence silent speechless|입이 없는 얼굴;말이 없는 비밀 얼굴 이상한 입 꾹 입 없음 조용한
лицо в облаках;витающий в облаках голова в облаках лицо в тумане рассеянный|face in clouds;absentminded clouds face fog head|공상에 잠긴 얼굴;멍 멍청한 얼굴 멍함 안개 속 얼굴 엉뚱한 생각에 잠긴 얼굴
ухмыляется;задумал лицо подмигнуть подозрение попался пошутил ухмылка хитрый шутка|smirking face;boss dapper face flirt homie kidding leer shade slick sly smirk smug snicker suave suspicious swag|히죽거리는 얼굴;교활한 낄낄거리는 농담 눈썹 멋부리는 바람 보스 웃는 얼굴 음흉한 의심스러운 히죽히죽
скучает;гадость грустно надоело недовольный противно скука скучно тоска фу|unamused face;... bored face fine jealous jel jelly pissed smh ugh uhh unamused unhappy weird whatever|지루해하는 얼굴;됐어 부러운 불행 어 얼굴 이상한 재미없어 하는 얼굴 절레절레 지루함 질투 짜증난
закатывает глаза;блин глаза закатить закончится когда надоело омг скука скучно тоска|face with rolling eyes;eyeroll eyes face rolling shade ugh whatever|눈을 굴리고 있는 얼굴;눈 눈 굴리기 눈알 무엇이든 미묘한 얼굴 윽
гримаса;злой злость злюсь зубы кривляться показать рожа|grimacing face;awk awkward dentist face grimace grimacing grinning smile smiling|찌푸린 얼굴;미소 스마일 아무것도 아님 얼굴 이상함 찡그림 치과의사
выдыхает;вздох выдох облегчение одышка свист шепот|face exhaling;blow blowing exhale exhaling exhausted face gasp groan relief sigh smiley smoke whisper whistle|날숨 쉬는 얼굴;날숨 내쉼 담배 미소 속삭임 안도 입김 지친 한숨 휘파람
лжец;буратино врать врешь лицо ложь обман обманывать пиноккио|lying face;face liar lie lying pinocchio|거짓말하는 얼굴;거짓말 거짓말쟁이 얼굴 피노키오
испытывает облегчение;богу довольный облегчение обошлось пронесло слава улыбка хорошо|relieved face;calm face peace relief relieved zen|안심한 얼굴;안도 얼굴 평화 표정
размышляет;грустный достало жаль задумчивый мысли плохо разочарован скучно устал|pensive face;awful bored dejected died disappointed face losing lost pensive sad sucks|수심 어린 얼굴;낙담 낙담한 얼굴 상실 수심에 찬 얼굴 슬픈 실망한 얼굴 죽은 지루한
хочет спать;ночи плакать плач пора сон спать сплю спокойной устал|sleepy face;crying face good night sad sleep sleeping sleepy tired|졸린 얼굴;슬픈 얼굴 잠 졸림 피곤한
пускает слюни;лицо слюни|drooling face;drooling face|침 흘리는 얼굴;얼굴 주르륵 침 침흘리기
спит;боковую ночи пора сон спать спокойной уснул устал храп|sleeping face;bed bedtime face good goodnight nap night sleep sleeping tired whatever yawn zzz|졸고 있는 얼굴;낮잠 어쨌든 얼굴 자고 있는 얼굴 자는 시간 자는 얼굴 잘자 잠 침대 쿨쿨쿨 하품
в медицинской маске;болеть вирус врач заражение карантин маска медик микроб простуда санитар|face with medical mask;cold dentist dermatologist doctor dr face germs mask medical medicine sick|마스크 낀 얼굴;감기 마스크 병균 세균 아픈 약 얼굴 의사 의학 치과의사 피부과 의사 황사
с градусником во рту;болеть больной вирус градусник грипп жар плохо простуда температура|face with thermometer;face ill sick thermometer|체온계를 물고 있는 얼굴;병 아픈 아픔 얼굴 체온계
с перевязанной головой;бинт болеть больной гипс перевязка повязка пострадал ударился|face with head-bandage;bandage face head-bandage hurt injury ouch|머리에 붕대를 감은 얼굴;부상 붕대 상처 상처난 아야 아픈 얼굴
тошнит;блевать болезнь выворачивать вырвет зеленый морская наизнанку отравиться плохо|nauseated face;face gross nasty nauseated sick vomit|구역질을 하는 얼굴;구토 끔찍한 메스꺼운 속 울렁거림 아픈 얼굴 역겨운 토하기
рвота;блевать болезнь вырвало гадость морская отравиться плохо тошнит фу|face vomiting;barf ew face gross puke sick spew throw up vomit vomiting|토하는 얼굴;멀미 쏠려 아픈 토 토하는
чихает;апчхи лицо насморк пчхи|sneezing face;face fever flu gesundheit sick sneeze sneezing|재채기하는 얼굴;감기 독감 몸조심하세요 아픈 얼굴 에취 열 재채기 휴지
жар;болеть лихорадка плохо пот солнечный температура удар умираю язык|hot face;dying face feverish heat hot panting red-faced stroke sweating tongue|더운 얼굴;더운 더워 죽는 더위 먹은 땀 흘리는 빨개진 열나는 헐떡이는
мерзнет;болею дубак зубы мерзнуть мороз озноб синий снег стучат холодно|cold face;blue blue-faced cold face freezing frostbite icicles subzero teeth|추워하는 얼굴;고드름 동상 새파랗게 질린 얼어붙은 이를 떠는 추운
чувствует головокружение;глазах голова кружится мутит окосел плохо плывет пьяный|woozy face;dizzy drunk eyes face intoxicated mouth tipsy uneven wavy woozy|헤롱헤롱 얼굴;맛이 간 비뚤거리는 입 어지러운 짝짝이 눈 취한 헤롱거리는
головокружение;болею глаза голова крестики кружится мертвый плохо смерть умереть устал|face with crossed-out eyes;crossed-out dead dizzy eyes face feels knocked out sick tired|어지러운 얼굴;아픔 어지러움 얼굴 죽음 피곤함
ошеломление;гипноз глаза голова замешательство кружится кучу омг сложно тупик шок|face with spiral eyes;confused dizzy eyes face hypnotized omg smiley spiral trouble whoa woah woozy|현기증 난 얼굴;나선형 눈 미소 어지럼증 오마이갓 우와 헷갈림 현기증 혼란
взрыв мозга;быть взрыв голова может мозга не омг шок|exploding head;blown explode exploding head mind mindblown no shocked way|폭발하는 얼굴;그럴리 없어 뚜껑 열린 머리 머리 폭발 충격 충격받은
в ковбойской шляпе;веселый вестерн ковбой радость техас улыбка шапка шляпа|cowboy hat face;cowboy cowgirl face hat|카우보이 모자 쓴 얼굴;모자 얼굴 카우걸 카우보이
на вечеринке;вечеринка день днюха колпак конфетти отмечать поздравляю праздник рождения|partying face;bday birthday celebrate celebration excited face happy hat hooray horn party partying|파티하는 얼굴;고깔모자 나팔 모자 생일 신나는 얼굴 축하 파티
маскировка;внешность инкогнито нос очки профессор усы ученый шпион|disguised face;disguise eyebrow face glasses incognito moustache mustache nose person spy tache tash|변장한 얼굴;가면 눈썹 변장 사람 수염 스파이 안경 얼굴 코 콧수염
лицо в темных очках;защита клево круто лицо очки свет солнечные солнце солнцезащитные улыбка|smiling face with sunglasses;awesome beach bright bro chilling cool face rad relaxed shades slay smile style sunglasses swag win|선글라스 낀 얼굴;개성있는 눈부신 멋짐 미소 밝은 선글라스 선글라스 끼고 웃는 얼굴 스웩 스타일 안경류 얼굴
очкарик;ботан заучка интеллигент радость улыбка умник эврика|nerd face;brainy clever expert face geek gifted glasses intelligent nerd smart|모범생 얼굴;공부벌레 괴짜 모범생 범생이 샌님 스마트 안경 얼굴 전문가 총명 현명
с моноклем;дедукция детектив доказательства изучение монокль расследование сомнение ученый|face with monocle;classy face fancy monocle rich stuffy wealthy|단안경을 쓴 얼굴;부자 클래식한 화려한
в замешательстве;замешательство недовольный непонятно огорчен плохо расстроен сбит сомнение толку|confused face;befuddled confused confusing dunno face frown hm meh not sad sorry sure|혼란스러워하는 얼굴;모르겠어 몰라 슬퍼 얼굴 정신이 없는 찡그린 헷갈림 혼란스러운 확신없는
с перекошенным ртом;досадно думаю знаю не непонятно огорчен разочарован скептик уверен|face with diagonal mouth;confused confusion diagonal disappointed doubt doubtful face frustrated frustration meh mouth skeptical unsure whatever wtv|입이 한쪽으로 올라간 얼굴;별로 실망 의문 의심 헷갈리는 혼란 확신이 없음 회의적인
беспокоится;беспокойство лицо расстройство тревога тревожность|worried face;anxious butterflies face nerves nervous sad stress stressed surprised worried worry|걱정스러운 얼굴;걱정 걱정스러움 긴장한 놀람 스트레스 슬픔 얼굴 염려스러운 울렁거림
немного грустит;грустный досада недовольный огорчен печаль плохо разочарован хмурый|slightly frowning face;face frown frowning sad slightly|살짝 찡그린 얼굴;슬픔 얼굴 찡그린 얼굴 찡그림
грустит;грустный досада недовольный несчастный очень печаль плохо расстроен|frowning face;face frown frowning sad|찡그린 얼굴;슬픔 얼굴 찡그림
удивление;вау верю изумление невероятно ого омг ошеломление ужас шок|face with open mouth;believe face forgot mouth omg open shocked surprised sympathy unbelievable unreal whoa wow you|입벌린 얼굴;놀람 맙소사 믿을 수 없는 얼굴 오마이갓 와 입벌림 잊어버린 충격
неприятный сюрприз;вау верю неприятный ого омг сюрприз удивление|hushed face;epic face hushed omg stunned surprised whoa woah|숨죽인 얼굴;놀란 맙소사 망연자실한 먹먹한 숨죽인 숨죽임 얼굴 엄청난 후아
в шоке;вау глаза изумление лоб ого омг ох потрясение удивление шок|astonished face;astonished cost face no omg shocked totally way|깜짝 놀란 얼굴;놀라움 놀란 얼굴 뭐라구 비용 어이없음 얼굴 오마이갓 충격
краснеет;извини обидел прости румянец смущение стесняется стыдно хотел|flushed face;amazed awkward crazy dazed dead disbelief embarrassed face flushed geez heat hot impressed jeez what wow|상기된 얼굴;눈을 크게 뜬 얼굴 달아오른 얼굴 당황스러워 말도 안돼 뭐 붉힌 붉힌열이 오른 상기된 얼굴 얼굴 붉힘 충격적 황당해
умоляет;большие глаза грустно почему просить сжалься слезы умолять щенячьи|pleading face;begging big eyes face mercy not pleading please pretty puppy sad why|애원하는 얼굴;강아지 눈 글썽이는 눈 너무 슬프지 않니 애원하는 자비 자비를 구하는 큰 눈
еле сдерживает слезы;благодарность восхищение гордость плакать радость слезы счастья умиление|face holding back tears;admiration aww back cry embarrassed face feelings grateful gratitude holding joy please proud resist sad tears|눈물을 참는 얼굴;감사 감정 감탄 기쁨의 눈물 당황 슬픔 아 오 울음 자랑스러움 제발
в изумлении;изумление испуг неприятный ого омг страх сюрприз устал|frowning face with open mouth;caught face frown frowning guard mouth open scared scary surprise what wow|입 벌리고 찌푸린 얼굴;겁먹은 놀람 무서운 뭐 벌린 얼굴 와우 입 입 벌리고 불쾌한 얼굴 찌푸린 얼굴 허를 찔리다
страдает;боль забыл испуг неприятный омг страдаю стресс сюрприз удивление|anguished face;anguished face forgot scared scary stressed surprise unhappy what wow|괴로워하는 얼굴;겁먹은 고민이 많은 괴로움 까먹은 놀람 무서운 불행 스트레스 얼굴 와우
боится;беспокоится боюсь волнуюсь жуть испуг омг страх|fearful face;afraid anxious blame face fear fearful scared worried|두려워하는 얼굴;걱정스러운 공포 공포에 가득찬 얼굴 두려움 비난 얼굴 염려되는
сильно беспокоится;беспокоюсь волнуюсь грусть замерз плакать плач пот страх холодно|anxious face with sweat;anxious blue cold eek face mouth nervous open rushed scared sweat yikes|땀 흘리며 불안해하는 얼굴;긴장한 달콤 새파랗게 질린 서두른 식은땀 얼굴 입 추운
обошлось;беспокоюсь грустно облегчение плач пот пронесло разочарован тревога фух|sad but relieved face;anxious call close complicated disappointed face not relieved sad sweat time whew|실망했지만 안도하는 얼굴;구사일생 복잡한 슬픈 실망감 실망하는 얼굴 안도감 얼굴 지금 말고 휴
плачет;грустный жаль обидно печаль плакать плач слеза|crying face;awful cry crying face feels miss sad tear triste unhappy|우는 얼굴;감정 그리움 끔찍한 눈물 불행 얼굴 울음
слезы рекой;за навзрыд несчастный плач почему реветь рекой слезы что|loudly crying face;bawling cry crying face loudly sad sob tear tears unhappy|엉엉 우는 얼굴;눈물 대성통곡 불행 슬픔 얼굴 엉엉 울음 훌쩍
в ужасе;испуг крик кричать нет омг страх ужас шок|face screaming in fear;epic face fear fearful munch scared scream screamer screaming shocked surprised woah|공포에 절규하는 얼굴;공포 두려운 무서운 뭉크 비명 소리 지르는 얼굴 얼굴 충격받은 후아
в растерянности;гадость кринж невкусно непонятно неприятно растерян сбит толку фу|confounded face;annoyed confounded confused cringe distraught face feels frustrated mad sad|당혹한 얼굴;당혹함 당황한 얼굴 민망함 슬픔 어이없음 얼굴 좌절함 짜증남 혼란스러움
упорство;боль головная достало мигрень настойчивость упорный упрямый хватит|persevering face;concentrate concentration face focus headache persevere persevering|참아내는 얼굴;두통 머리아픈 실수한 후 얼굴 얼굴 얼빠짐 인내하는 얼굴 집중하는 초집중
разочарование;виноват грустно жаль лузер неудача обида обижен печаль разочарован устал|disappointed face;awful blame dejected disappointed face fail losing sad unhappy|실망한 얼굴;끔찍한 낙담한 불행 비난 상실 슬픔 실망 실패 얼굴
в холодном поту;беспокойство боль волнуюсь головная депресняк нервничаю поту уныние холодном|downcast face with sweat;close cold downcast face feels headache nervous sad scared sweat yikes|식은땀 흘리는 얼굴;겁먹은 긴장한 느낌 땀흘리는 슬픔 식은땀 아슬아슬한 아이쿠 얼굴
усталость;гадость достало надоело нет плач сил устал фу хватит|weary face;crying face fail feels hungry mad nooo sad sleepy tired unhappy weary|지친 얼굴;배고픈 불행 실패 아니 안돼 얼굴 우는 졸린 지침
сильная усталость;достало надоело очень сильно спать устал фу хватит|tired face;cost face feels nap sad sneeze tired|피곤한 얼굴;낮잠 느낌 비용 슬픔 얼굴 재채기 피곤함
зевает;боковую ночи поздно скука скучно спать спокойной устал|yawning face;bedtime bored face goodnight nap night sleep sleepy tired whatever yawn yawning zzz|하품하는 얼굴;아무튼 안녕히 주무세요 잘 시간 잘자 지루함 쿨쿨쿨 피곤함 하품
в ожидании успеха;бешенстве дым зла злость зол пар пыхтеть раздражение|face with steam from nose;anger angry face feels fume fuming furious fury mad nose steam triumph unhappy won|화내며 씩씩거리는 얼굴;느낌 분노 불행 승리감 얼굴 열받은 이겼다 화가난
злится;бешенство злой кипит красный ненавижу рак рассержен сердится ярость|enraged face;anger angry enraged face feels mad maddening pouting rage red shade unhappy upset|뾰로통한 얼굴;느낌 불행한 뾰로통함 새빨간 얼굴 열받은 화난
сердится;бешенство злиться злость рассержен хмурится|angry face;anger angry blame face feels frustrated mad maddening rage shade unhappy upset|화난 얼굴;느낌 분노 불행 비난 얼굴 열받은 좌절 화 황당
цензура;браниться брань мат материться ругань ругаться|face with symbols on mouth;censor cursing cussing face mad mouth pissed swearing symbols|욕하는 얼굴;열받은 욕 욕하는 화난
улыбающийся чертенок;дьявол зло злорадная рога рожки улыбка черт|smiling face with horns;demon devil evil face fairy fairytale fantasy horns purple shade smile smiling tale|머리에 뿔이 달린 웃는 얼굴;동화 미소 뿔 스마일 악마 얼굴 웃는 얼굴
злой чертенок;грусть демон дьявол зло расстроен рога рожки хмурится черт|angry face with horns;angry demon devil evil face fairy fairytale fantasy horns imp mischievous purple shade tale|머리에 뿔이 달린 화난 얼굴;꼬마 악마 동화 악마 얼굴 판타지
череп;кости мертвый могила монстр смерть умереть|skull;body dead death face fairy fairytale i’m lmao monster tale yolo|해골;나 죽었어 동화 몸 얼굴 요정이야기 욜로 죽음 진짜 웃겨 해골 바가지
череп и кости;конец кости метка опасно пират смерть умереть флаг череп|skull and crossbones;bone crossbones dead death face monster skull|해골과 뼈다귀;몬스터 뼈 뼈다귀 죽은 죽음 해골
какашка;вонючка воняет говно кака куча улыбка фу шутка|pile of poo;bs comic doo dung face fml monster pile poo poop smelly smh stink stinks stinky turd|똥;괴물 냄새 냄새가 지독한 똥덩어리 똥무더기 만화 몬스터 아 짜증나 얼굴 코믹
клоун;арлекин смех смешно улыбка цирк шут|clown face;clown face|어릿광대 얼굴;광대 어릿광대 얼굴
чудовище;дракон змей карнавал лицо мифология монстр нечисть страх существо японский|ogre;creature devil face fairy fairytale fantasy mask monster scary tale|도깨비 가면;가면 괴물 도깨비 도깨비 얼굴 동화 몬스터 무서운 생명체 일본
японский гоблин;гоблин злой монстр сказка страшный тэнгу чудище японский|goblin;angry creature face fairy fairytale fantasy mask mean monster tale|코주부 도깨비 가면;가면 도깨비 동화 몬스터 심술궂은 얼굴 일본 코주부 도깨비 판타지 화난
привидение;подмигнуть призрак смешной улыбка хэллоуин|ghost;boo creature excited face fairy fairytale fantasy halloween haunting monster scary silly tale|유령;고스트 귀신 귀신얼굴 동화 어이없는 얼굴 판타지 할로윈 흥분한
инопланетянин;внеземная космос нло пришелец страшный улыбка цивилизация|alien;creature extraterrestrial face fairy fairytale fantasy monster space tale ufo|외계인;ufo 괴물 동화 몬스터 에일리언 왕눈이 외계생명체 판타지
космический монстр;аркада инопланетянин космос монстр нло пиксель пришелец чудовище|alien monster;alien creature extraterrestrial face fairy fairytale fantasy game gamer games monster pixelated space tale ufo|에일리언;ufo 게이머 게임 몬스터 생명체 외계 괴물 외계인 우주 우주 침략자 우주생명체 판타지
робот;лицо монстр страх|robot;face monster|로봇 얼굴;로봇 몬스터 얼굴
улыбающийся кот;домашнее животное кот милашка питомец полосатый улыбка усы ушастик хорошо|grinning cat;animal cat face grinning mouth open smile smiling|활짝 웃는 고양이 얼굴;고양이 동물 벌린 얼굴 입 입벌리고 활짝 웃는 고양이
смеющийся кот;глаза закрытые глаза кот кот с широкой улыбкой и закрытыми глазами морда смеющийся улыбка широкая улыбка|grinning cat with smiling eyes;animal cat eye eyes face grin grinning smile smiling|미소 짓는 눈으로 활짝 웃는 고양이 얼굴;고양이 동물 미소 얼굴
смеющийся до слез кот;веселье кот кот смеется кот смеется до слез морда радость слезы счастья смеющийся кот счастье|cat with tears of joy;animal cat face joy laugh laughing lol tear tears|기쁨의 눈물을 흘리는 고양이 얼굴;고양이 기뻐하면서 우는 고양이 기쁨 기쁨의 눈물 눈물 동물 웃음
влюбленный кот;влюбиться кот любовь морда сердечки счастье улыбка|smiling cat with heart-eyes;animal cat eye face heart heart-eyes love smile smiling|하트 눈 고양이 얼굴;고양이 눈 동물 사랑 사랑에 빠진 고양이 얼굴 하트 하트모양 눈으로 미소짓는 고양이 얼굴
ухмыляющийся кот;кот кот с ухмылкой сарказм улыбка ухмылка хитрость хитрый|cat with wry smile;animal cat face ironic smile wry|썩소 짓는 고양이;고소하다는 웃음 짓는 고양이 고양이 동물 쌤통 아이러니한 얼굴
целующий кот;глаза губы кот кот целует морда морды поцелуй|kissing cat;animal cat closed eye eyes face kiss kissing|키스하는 고양이 얼굴;고양이 눈 눈 감고 뽀뽀하는 고양이 동물 뽀뽀 키스
кот в шоке;в шоке кот кот волнуется морда морды удивление усталость|weary cat;animal cat face oh surprised weary|절규하는 고양이 얼굴;고양이 놀람 동물 맙소사 얼굴 오
плачущий кот;грустно жаль кот кот плачет морда печаль плач слезы|crying cat;animal cat cry crying face sad tear|울고 있는 고양이 얼굴;고양이 눈물 눈물 흘리는 고양이 동물 슬픈 울고 있는 고양이 훌쩍
злой кот;злой кот морда недовольный раздраженный|pouting cat;animal cat face pouting|뾰로통한 고양이 얼굴;고양이 동물 토라진 토라짐
ничего не вижу;глаза запрещено зрение нельзя обезьяна|see-no-evil monkey;embarrassed evil face forbidden forgot gesture hide monkey no omg prohibited scared secret smh watch|눈을 가리고 있는 원숭이;금지 금지된 나쁜것은 보지도 말라 동물 맙소사 무서운 보다 볼수 없음 부끄러워 비밀 손으로 눈을 가린 원숭이 아니 아무것도 안 보려는 원숭이 악마 얼굴 오마이갓 원숭이 제스처
ничего не слышу;запрещено лапы нельзя обезьяна слух уши|hear-no-evil monkey;animal ears evil face forbidden gesture hear listen monkey no not prohibited secret shh tmi|귀를 막고 있는 원숭이;금지 나쁜것은 듣지도 말라 동물 듣기 비밀 손으로 귀를 가린 원숭이 쉿 악마 원숭이 제스처
ничего никому не скажу;закрыт запрещено лапы молчание обезьяна рот|speak-no-evil monkey;animal evil face forbidden gesture monkey no not oops prohibited quiet secret speak stealth|입을 막고 있는 원숭이;금지 나쁜것은 말하지도 말라 말하다 비밀 손으로 입을 가린 원숭이 악마 얼굴 웁스 원숭이 제스처 조용한
любовное письмо;валентинка записка любовь письмо почта тайна|love letter;heart letter love mail romance valentine|러브레터;로맨스 발렌타인 사랑 고백 연애 편지 편지 하트
сердце, пронзенное стрелой;купидон лук любовь стрела|heart with arrow;143 adorbs arrow cupid date emotion heart ily love romance valentine|화살이 꽂힌 하트;데이트 로맨스 발렌타인 사랑 사랑스러움 사랑해 연애 큐피드 하트
сердце с лентой;валентин валентинка лента люблю любовь перевязано подарок сердце|heart with ribbon;143 anniversary emotion heart ily kisses ribbon valentine xoxo|리본 달린 하트;감정 기념일 리본 발렌타인 초콜렛 상자 사랑 사랑해 선물 상자 키스 하트
сверкающее сердце;блеск звездочки любовь радость сердце|sparkling heart;143 emotion excited good heart ily kisses morning night sparkle sparkling xoxo|빛나는 하트;감정 기쁨으로 가득찬 마음 두근거림 뽀뽀 뿅뿅 사랑 사랑의 기쁨 사랑해 설렘 아침 좋은 밤 키스 하트
растущее сердце;биение больше влюбленность любовь размер ритм сердце чувства|growing heart;143 emotion excited growing heart heartpulse ily kisses muah nervous pulse xoxo|커지는 하트;감정 긴장 깊어지는 마음 깊어지는 사랑 맥박 무아 뽀뽀 사랑 사랑해 심장박동 커지는 마음 키스 하트 흥분함
пульсирующее сердце;бьется красное пульсирует пульсирующее розовое сердце|beating heart;143 beating cardio emotion heart heartbeat ily love pulsating pulse|두근거리는 하트;감정 두근거리는 마음 두근두근 떨리는 마음 맥박 사랑 사랑해 심장 하트
вращающиеся сердца;вращение два круги сердца танец любви|revolving hearts;143 adorbs anniversary emotion heart hearts revolving|회전하는 하트;감정 귀여움 기념일 빙글빙글 사랑 사랑스러움 하트
два сердца;влюблен влюблена влюбленные два любовь отношения свидание сердечки сердца чувства|two hearts;143 anniversary date dating emotion heart hearts ily kisses love loving two xoxo|하트 두 개;감정 기념일 뽀뽀 사랑 사랑하는 사랑해 연애 연인 하트
значок «сердце»;белое значок квадрат любовь сердце сиреневый фиолетовый чувства эмоция|heart decoration;143 decoration emotion heart hearth purple white|하트 장식;보라색 하트 퍼플 하트 하얀색 하트 하트 화이트 하트
восклицательный знак в виде сердца;восклицание знак препинания сердце сердце в виде восклицательного знака|heart exclamation;exclamation heart heavy mark punctuation|하트 모양 느낌표;느낌표 문장 부호 표시 하트
разбитое сердце;разбитое разочарование сердце части|broken heart;break broken crushed emotion heart heartbroken lonely sad|깨진 하트;가슴이 아픈 감정 결별 슬픔 외로움 이별 이별의 고통 이별의 아픔 헤어짐
горящее сердце;любовь огонь пламенное сердце пламя страсть|heart on fire;burn fire heart love lust sacred|불 난 하트;마음 불타는 사랑 사랑 하트
заживающее сердце;выздоровление излечение поправка улучшение хорошо|mending heart;healthier heart improving mending recovering recuperating well|낫고 있는 하트;건강 치유 호전 회복 힐링
алое сердце;красное любовь свидание сердце чувства эмоции|red heart;emotion heart love red|빨간색 하트;감정 마음 사랑 하트
розовое сердце;люблю любовь мило нравится розовое сердце|pink heart;143 adorable cute emotion heart ily like love pink special sweet|분홍색 하트;귀여움 분홍색 사랑해 좋아해 하트
оранжевое сердце;любовь оранжевое свидание сердце чувства эмоции|orange heart;143 heart orange|주황색 하트;오렌지색 오렌지색 하트
желтое сердце;желтое любовь сердце чувство эмоции|yellow heart;143 cardiac emotion heart ily love yellow|노란색 하트;감정 노란 하트 노란색 사랑 사랑해 심장 하트
зеленое сердце;зеленое любовь сердце чувства эмоции|green heart;143 emotion green heart ily love romantic|초록색 하트;감정 그린 녹색 하트 로맨틱 사랑 사랑해 하트
синее сердце;голубое любовь сердце синее чувства эмоции|blue heart;143 blue emotion heart ily love romance|파란색 하트;감정 로맨스 사랑 사랑해 파란 하트 파란색 하트
голубое сердце;бирюзовое голубое люблю любовь милый нравится сердечко сердце чувства|light blue heart;143 blue cute cyan emotion heart ily light like love sky special teal|밝은 파란색 하트;밝은 파란색 청록색 푸른 하늘색 하트 하트
фиолетовое сердце;любовь сердце сиреневое фиолетовое чувства эмоции|purple heart;143 bestest emotion heart ily love purple|보라색 하트;감정 사랑 사랑해 하트
коричневое сердце;коричневое любовь сердце чувства эмоции|brown heart;143 brown heart|갈색 하트;갈색 하트
черное сердце;злое сердце черное|black heart;black evil heart wicked|검은색 하트;검정 블랙 사악한 악 하트
белое сердце;белое любовь сердце чувства эмоции|white heart;143 heart white|흰색 하트;하트 흰색
след от поцелуя;губы любовь помада поцелуй романтика свидание целовать чувства эмоции|kiss mark;dating emotion heart kiss kissing lips mark romance sexy|입술;감정 로맨스 뽀뽀 섹시 연애 쪼옥 쪽 키스 하트
сто баллов;100 именно сотка сотня сто сто процентов сто пудов точно|hundred points;100 a+ agree clearly definitely faithful fleek full hundred keep perfect point score true truth yup|백점;a+ 동의 득점 만점 자신 있는 점수 진실 진짜 최고점
значок «гнев»;гнев злость ярость|anger symbol;anger angry comic mad symbol upset|화남;기호 울컥 화
взрыв;бомба бум вспышка искра столкновение|collision;bomb boom collide comic explode|충돌;꽝 만화 코믹 쾅 폭발
кружащаяся звезда;астероид головокружение звезда звездочка звезды метеорит|dizzy;comic shining shooting star stars|어지러움;띠용 반짝반짝 별 별똥별 슈팅스타 어질어질 코믹
капли пота;брызги вода капать капельки капли мокрый пот тренировка|sweat droplets;comic drip droplet droplets drops splashing squirt sweat water wet work workout|땀;곤란 당황 만화 물 삐질삐질 운동 코믹
исчезновение;быстро дым облако облачко пукнуть пыли пыль убежать|dashing away;away cloud comic dash dashing fart fast go gone gotta running smoke|달려나감;가버림 구름 달리기 만화 빠른 슝 연기 코믹 후다닥
дыра;люк отверстие пропасть черная|hole;hole|구멍;검은 구멍
облачко с многоточием;диалог идеи многоточие мысли мысль облачко речь сообщение текст|speech balloon;balloon bubble comic dialog message sms speech talk text typing|말풍선;대화 대화창 만화 말 메시지 문자 풍선
гневное облачко;бабл гнев комикс негатив облачко справа ярость|right anger bubble;anger angry balloon bubble mad right|화난 표현의 오른쪽 말풍선;말풍선 버블 풍선 화난 화남
облачко с мыслями;идеи изобретения мечты мысли облачко размышления|thought balloon;balloon bubble cartoon cloud comic daydream decisions dream idea invent invention realize think thoughts wonder|생각 풍선;결심 구름 깨달음 꿈 만화 몽상 발명 버블 생각 풍선
сон;ночи ночь спать спокойной храп|zzz;comic good goodnight night sleep sleeping sleepy tired zzz|졸림;만화 밤 수면 안녕히 주무세요 자고 있음 자는 중 잘자 코믹 쿨쿨
машет рукой;взмах привет приветствие прощание рука|waving hand;bye cya g2g greetings gtg hand hello hey hi later outtie ttfn ttyl wave yo you|흔드는 손;거기 있어? 나중에 봐 똑똑 바이 안녕 이따가 봐 잘가 펼친 손 헤이
поднятая рука;ладонь поднятая сторона тыльная|raised back of hand;back backhand hand raised|손등;들어보이기 손바닥
раскрытая ладонь;ладонь пальцы раскрытая рука стоп|hand with fingers splayed;finger fingers hand raised splayed stop|쫙 편 손바닥;손 손가락 손바닥 스톱 안녕 인사 정지
поднятая ладонь;вверх ладонь пальцы поднятая пять рука стоп|raised hand;5 five hand high raised stop|손바닥;5 다섯 보 보자기 손들어 하이파이브
вулканский салют;вулканский жест пальцы приветствие рука спок|vulcan salute;finger hand hands salute vulcan|벌칸식 인사;경례 벌컨 벌컨 인사 손 손 모양 손가락 스타트렉 스팍
жест «все хорошо»;жест ок окей отлично рука хорошо ясно|ok hand;awesome bet dope fleek fosho got gotcha hand legit ok okay pinch rad sure sweet three|오케이를 표시한 손;3 ok 꼬집기 내기 당근 돈 바보 셋 손 알겠어 알았어 오케이 신호 좋아 한꼬집
щепоть;вопрос жест пальцы рега сарказм щепотка|pinched fingers;fingers gesture hand hold huh interrogation patience pinched relax sarcastic ugh what zip|꼬집는 손가락;기다려 꼬집는 릴랙스 뭐 빈정대는 손 손가락 손동작 악 인내 입다물어 진정 질문
жест «мало»;жест мало небольшое количество немного чуть-чуть|pinching hand;amount bit fingers hand little pinching small sort|꼬집는 손;손가락 적은 양을 나타내는 손 조금 한 꼬집
жест v;виктория жест мир пальцы победа рука|victory hand;hand peace v victory|브이 표시;가위 브이하는 손 빅토리 손 승리 찌 평화
скрещенные пальцы;везение жест пальцы скрестить скрещенные удача|crossed fingers;cross crossed finger fingers hand luck|검지와 중지 크로스;검지 교차 손 손가락 중지 크로스 행운
я-тебя-люблю;жест люблю пальца пальцы рука три|love-you gesture;fingers gesture hand ily love love-you three you|사랑을 표시하는 손;사랑 제스처 사랑해 손 손가락 세개
рокерский жест;жест коза пальцы рок рокерский рука фанат|sign of the horns;finger hand horns rock-on sign|뿔 모양 손짓;락 음악 뿔 손 손 모양 손가락 신남 힙합
жест «позвони мне»;жест набери позвони рука серферский шака|call me hand;call hand hang loose me shaka|전화를 걸라는 손 모양;손 손가락 손모양 전화
указывающий налево палец;влево жест налево направление палец рука тыльная указательный указывать указывающий|backhand index pointing left;backhand finger hand index left point pointing|왼쪽을 가리키는 손등;검지손가락 색인 손 손가락 손가락 왼쪽으로 손가락으로 왼쪽 가리키기 왼쪽 왼쪽을 가리키는 검지손가락 인덱스
указывающий направо палец;вправо жест направление направо палец рука тыльная указательный указывать указывающий|backhand index pointing right;backhand finger hand index point pointing right|오른쪽을 가리키는 손등;검지손가락 색인 손 손가락 손가락 오른쪽으로 손가락으로 오른쪽 가리키기 손등 오른쪽 오른쪽을 가리키는 검지손가락 인덱스
указывающий вверх палец;вверх выше жест наверх направление палец рука тыльная указательный указывать указывающий|backhand index pointing up;backhand finger hand index point pointing up|위쪽을 가리키는 손등;검지손가락 색인 손 손가락 손가락 위로 손가락으로 위를 가리키기 손가락질 손등 위 위를 가리키는 검지손가락 위쪽 인덱스
средний палец;жест палец рука средний фак|middle finger;finger hand middle|중지;가운데 손가락 손 손가락 욕설
указывающий вниз палец;вниз жест направление ниже палец рука тыльная указательный указывать указывающий|backhand index pointing down;backhand down finger hand index point pointing|아래쪽을 가리키는 손등;검지손가락 색인 손가락 아래로 손가락으로 아래를 가리키기 아래 아래를 가리키는 검지손가락 아래쪽 아래쪽을 가리키는 검지손가락
указательный палец вверх;вверх внимание направление палец послушайте рука указательный|index pointing up;finger hand index point pointing this up|위쪽을 가리키는 손;가리키기 검지 색인 손 손가락 이거 인덱스
большой палец вверх;вверх договорились жест лайк нравится одобрение отлично палец рука супер хорошо|thumbs up;+1 good hand like thumb up yes|올린 엄지;+1 굿 나이스 당근 따봉 손 엄지 엄지 척 예스 오케이 좋아 좋아요 최고
большой палец вниз;бу вниз недоволен недовольна нет палец плохо порицание рука фу|thumbs down;-1 bad dislike down good hand no nope thumb thumbs|내린 엄지;-1 싫어요 야유 엄지 좋지 않아 최악
поднятый кулак;кулак пальцы рука удар|raised fist;clenched fist hand punch raised solidarity|주먹;꼭 쥐고 묵 바위 손 주먹을 든
кулак;бокс боксировать бро кулачок опасность рука удар|oncoming fist;absolutely agree boom bro bruh bump clenched correct fist hand knuckle oncoming pound punch rock ttyl|주먹 전면;나중에 얘기해 날라오는 주먹 너클 돌 동의 맹공격 손 주먹 주먹을 꽉진 쾅 틀림없이 펀치
кулак влево;влево кулак рука|left-facing fist;fist left-facing leftwards|왼쪽을 향하는 주먹;왼쪽 왼편 주먹
кулак вправо;вправо кулак рука|right-facing fist;fist right-facing rightwards|오른쪽을 향하는 주먹;오른쪽 오른쪽을 향하는 오른편 주먹
аплодисменты;движение жест овация рука хлопать|clapping hands;applause approval awesome clap congrats congratulations excited good great hand homie job nice prayed well yay|손뼉;기도한 기쁨 대단한 대단해 박수 박수 치기 박수치는 손 손 손뼉 치기 예이 잘했어 축하
ура;вверх жест класс отлично победа руки|raising hands;celebration gesture hand hands hooray praise raised raising|만세;두 손을 든 사람 만세 하고 있는 사람 손 제스처 축하 칭찬 하이파이브
жест «сердце»;жест любовь руки сердце|heart hands;<3 hands heart love you|손 하트;러브 사랑 사랑해 손 아이 러브 유
ладони в стороны;врозь ладони открытые рука руки|open hands;hand hands hug jazz open swerve|양손을 모아서 벌린 모양;두 손 펼치기 벌린 손 재즈 핸드 펼친 두 손 포옹
ладони лодочкой;вверх вместе горсть дуа желание ладони лодочкой молитва молиться руки|palms up together;cupped dua hands palms pray prayer together up wish|내민 두 손;기도 두개 소원 위로 향한 손바닥 두개
рукопожатие;встреча договорились руки согласие соглашение|handshake;agreement deal hand meeting shake|악수;거래 미팅 손 합의 회의
сложенные руки;молитва пожалуйста просьба прошу руки сложенные спасибо умолять|folded hands;appreciate ask beg blessed bow cmon five folded gesture hand high please pray thanks thx|기도;감사 고마워 기도하는 사람 꼭 두 손 모아 기도하는 사람 빌께 손 요청 제발 축복 파이브 하이파이브 합장
пишущая рука;бумага написать писать письмо пишет пишу пишущая рука ручка|writing hand;hand write writing|글을 쓰고 있는 손;글쓰기 손 연필 쥔 손
маникюр;готово кисть косметика лак ногти пальцы руки скука уход|nail polish;bored care cosmetics done makeup manicure nail polish whatever|매니큐어;끝났어 네일 아트 네일 케어 다듬기 메이크업 손톱 손톱 정리 아무거나 지겨워 케어
селфи;снимок телефон|selfie;camera phone|셀카;사진 셀피 카메라 폰
бицепс;атлет зал качать качок мышцы сила спорт|flexed biceps;arm beast bench biceps bodybuilder bro curls flex gains gym jacked muscle press ripped strong weightlift|알통;강함 구부린 팔 근육 몸 벤치프레스 보디빌더 야수 역도 이두박근 코믹 팔 헬스장 힘 힘이 센
механическая рука;возможности инвалид инвалидность механическая ограниченные протез рука|mechanical arm;accessibility arm mechanical prosthetic|기계 팔;인공 팔 접근성
нога;бедро голень колено конечность пинать пинок стопа|leg;bent foot kick knee limb|한쪽 다리;구부린 다리 다리 다리 한쪽 무릎 킥
щиколотка;лодыжка нога стопа ступня|foot;ankle feet kick stomp|한쪽 발;발 발 한쪽 발구르기 발목 킥
ухо;звук подслушивать слушать слышать тело человек|ear;body ears hear hearing listen listening sound|귀;듣기 리스닝 몸 소리
нос;тело человек|nose;body noses nosey odor smell smells|코;냄새 몸 신체 체취
мозг;интеллект разум ум умная умный|brain;intelligent smart|뇌;머리가 좋은 지적인
сердце человека;анатомия кардиология красный орган пульс сердце сердцебиение человеческое|anatomical heart;anatomical beat cardiology heart heartbeat organ pulse real red|심장;맥박 빨간 심장학 장기 진짜 심장 해부학
зуб;белый дантист зубной зубы стоматолог|tooth;dentist pearly teeth white|이빨;진주같은 치과 치과의사 치아 하얀 화이트
глаза;два наблюдать подглядывать смотреть тело человек|eyes;body eye face googly look looking omg peep see seeing|왕눈이 눈알;구경 구글리 눈 맙소사 몸 보기 신체 얼굴 오마이갓 훔쳐봄
глаз;зрачок тело человек|eye;1 body one|눈;눈 하나 눈 한개 몸 시력 신체 얼굴 한 눈
язык;розовый рот|tongue;body lick slurp|혀;메롱 몸 신체 핥다
рот;алые губы зубы красные накрашенные губы помада|mouth;beauty body kiss kissing lips lipstick|입;립스틱 몸 신체 입술 키스
человек против;возражаю жест запрет нельзя нет отказ против хватит|person gesturing no;forbidden gesture hand no not person prohibit|안 된다는 제스처를 하는 사람;금지 동작 손 싫어 아니요 안 돼 안된다는 제스처를 하는 사람 안됨 어림없음 절대 안 돼 제스처 제외
человек за;вверх домик за зарядка окей омг отлично руки хорошо|person gesturing ok;exercise gesture gesturing hand ok omg person|오케이라는 제스처를 하는 사람;ok omg 맙소사 손 오케이 오케이 제스처를 하는 사람 운동 제스처 확인
человек тянет руку;выдать жест знаю информацию не себе секрет сплетни так|person tipping hand;fetch flick flip gossip hand person sarcasm sarcastic sassy seriously tipping whatever|손바닥 꺾은 사람;가십 데스크 안내원 도움 디바 매력적인 머리 넘기기 머리카락으로 장난치는 멋진 뭐든지 비꼬는 비꼼 빈정댐 손 손을 젖히고 있는 사람 안내 데스크 어쨌든 정보 조소 진심
человек с поднятой рукой;вопрос задать знаю ответить поднять руку сказать спросить хочу|person raising hand;gesture hand here know me person pick question raise raising|한 손 든 사람;나 날 선택해 도와드릴게요 손 손들기 손들어 손을 든 사람 여기요 저 알아요 저요 제스처 즐거워하는 사람 질문 한 손을 든 사람 한 손을 들고 즐거워하는 사람
человек кланяется;виноват жаль извини пожалуйста поклон прости прошу прощения стыд|person bowing;apology ask beg bow bowing favor forgive gesture meditate meditation person pity regret sorry|절하는 사람;넙죽 부탁 사과 애원 엎드려 사과하는 사람 용서 절 정중함 큰절 후회
человек потерял дар речи;надоело нет омг позор раздражение слов фейспалм хватит|person facepalming;again bewilder disbelief exasperation facepalm no not oh omg person shock smh|골치 아파하는 사람;당황 맙소사 분노 불신 세상에 손바닥 얼굴 얼굴에 손바닥을 갖다 댐 이럴 수가 짜증
человек пожимает плечами;все может плечами пожимает равно равнодушие сомнение человек|person shrugging;doubt dunno guess idk ignorance indifference knows maybe person shrug shrugging whatever who|어깨를 으쓱하는 사람;글쎄 무관심 무슨 상관이야 무시 무식 무지 상관없어 아마도 어깨 으쓱 으쓱 잘 모르겠음
мужчина-джинн;джинн лампа мужчина потереть сказка|man genie;djinn fantasy genie jinn lamp man myth rub wishes|남자 지니;램프 문지르기 소원 정령 지니 판타지
мужчина-зомби;живой живой метрвец зомби мертвец мужчина|man zombie;apocalypse dead halloween horror man scary undead walking zombie|남자 좀비;공포 아포칼립스 언데드 워킹 데드 좀비 할로윈 호러
человек бежит;бег бежит марафон спорт трусцой человек|person running;fast hurry marathon move person quick race racing run rush speed|뛰는 사람;경기 급한 달리기 뛰기 런닝 마라토너 마라톤 마라톤 선수 빨리 서두르는 속도 신속 이동 질주
танцующая женщина;движения дискотека женщина красное платье красота танцовщица танцы человек|woman dancing;dance dancer dancing elegant festive flair flamenco groove let’s salsa tango woman|여자 댄서;그루브 다함께 춤춰요 댄서 댄스 댄싱 살사 엘레강스 여성 여자 재능 축제 춤 춤추는 여자 탱고 플라멩고
танцующий мужчина;движения красота мужчина танец танцы человек|man dancing;dance dancer dancing elegant festive flair flamenco groove let’s man salsa tango|남자 댄서;같이 춤춰요 그루브 남성 남자 댄서 댄스 댄싱 살사 여자 우아한 재능 축제 춤 춤추는 남자 탱고 플라멩고
семья: женщина девочка;девочка женщина портрет ребенок родители семейный семья|family: woman, girl;child family girl woman|가족: 여자 여자 아이;가족 사람들 아빠 아이 엄마 여자
обнимающиеся люди;дружба любовь обнимашки объятия пока привет прощай спасибо успокоить|people hugging;comfort embrace farewell friendship goodbye hello hug hugging love people thanks|포옹하는 사람;고마워 굿바이 사랑 안녕 안아주기 우정 이별 잘 가 편안한 포옹 허그
следы;нога подошва рельеф след человек|footprints;barefoot clothing footprint omw print walk|발자국;가는 중 걸음 맨발 발 발바닥 의류 족적
морда обезьяны;животное морда обезьяна обезьянья|monkey face;animal banana face monkey|원숭이 얼굴;동물 바나나 얼굴 원숭이 원숭이띠
обезьяна;животное|monkey;animal banana|원숭이;동물
горилла;животное обезьяна|gorilla;animal|고릴라;동물
морда собаки;животное морда пес собака собачья|dog face;adorbs animal dog face pet puppies puppy|강아지 얼굴;강아지 개 개띠 동물 사랑스러운 애완동물
собака;животное пес питомец щенок|dog;animal animals dogs pet|개;강아지 동물 멍멍이 애완동물
служебная собака;инвалид поиск поисковая помощь собака|service dog;accessibility animal assistance dog service|보조견;개 보조 서비스 접근성
морда волка;волк волчья животное морда собака|wolf;animal face|늑대 얼굴;늑대 동물 얼굴
морда лисицы;животное лис лиса лисица лисья морда|fox;animal face|여우 얼굴;동물 얼굴 여우
морда енота;енот животное любопытный морда полоскун|raccoon;animal curious sly|너구리;동물 라쿤 장난기 있는 호기심
морда кошки;животное кот кошачья кошка морда питомец|cat face;animal cat face kitten kitty pet|고양이 얼굴;고양이 동물 새끼 고양이 애완동물 얼굴 키티
кошка;животное кот котенок питомец|cat;animal animals cats kitten pet|고양이;괭이 냐옹이 동물 새끼 고양이 애완동물 야옹이 집사
черная кошка;кот кошка мяу несчастье неудача плохая примета черная черный|black cat;animal black cat feline halloween meow unlucky|검은 고양이;검은 고양이 고양이 같은 동물 불길한 불행 야옹 할로윈 핼러윈
морда льва;гороскоп грива животное знак знак зодиака зодиак лев морда|lion;alpha animal face leo mane order rawr roar safari strong zodiac|사자 얼굴;갈기 동물 레오 사자 사자자리 사파리 알파 얼굴 으르렁거리는 힘이 센
морда тигра;животное зверь морда тигр тигренок тигриная|tiger face;animal big cat face predator tiger|호랑이 얼굴;동물 얼굴 포식자 호랑이 호랑이띠
морда лошади;конь лошадиная лошадь морда|horse face;animal dressage equine face farm horse horses|말 얼굴;농장 동물 마장마술 말 말띠 얼굴
лошадь;жеребец животное конь скаковая скакун скачки|horse;animal equestrian farm racehorse racing|말;경마 동물 레이스 레이싱 벨몬트 스테이크 승마 켄터키 더비 트리플 크라운
голова единорога;единорог животное морда рог сказочное фэнтези|unicorn;face|유니콘 얼굴;얼굴 유니콘
зебра;зебры полосатая полоски черно-белая|zebra;animal stripe|얼룩말;줄무늬
олень;грация животное зверь рога|deer;animal|사슴;동물
морда коровы;животное корова коровья морда му рога|cow face;animal cow face farm milk moo|소 얼굴;농장 동물 소 소띠 우유 음메
корова;животное молоко рога ферма|cow;animal animals farm milk moo|젖소;농장 동물 소 우유 음메
морда свиньи;бекон животное морда поросенок пятачок сало свинина свинья хрюшка|pig face;animal bacon face farm pig pork|돼지 얼굴;농장 동물 돼지 돼지고기 돼지띠 베이컨 윌버
свинья;бекон животное ферма хрюшка|pig;animal bacon farm pork sow|돼지;꿀꿀이 농장 동물 돼지고기 베이컨 암퇘지
овца;баран жвачное животное парнокопытное рога ферма шерсть ягненок ягнятина|ewe;animal baa farm female fluffy lamb sheep wool|양;농장 동물 매~ 복실복실한 새끼 양 암양 울
двугорбый верблюд;бактриан верблюд горб жвачное животное один парнокопытное пустыня|two-hump camel;animal bactrian camel desert hump two two-hump|쌍봉 낙타;낙타 동물 쌍봉 혹
лама;альпака викунья гуанако животное копытное руно шерсть|llama;alpaca animal guanaco vicuña wool|라마;과나코 동물 비큐나 알파카 울
жираф;длинная шея животное пятна пятнистый шея|giraffe;animal spots|기린;동물 얼룩 점
слон;животное хобот|elephant;animal|코끼리;동물
морда мыши;грызун морда мышка мышь|mouse face;animal face mouse|쥐 얼굴;동물 얼굴 쥐 쥐띠
морда хомяка;домашнее животное животное морда мордочка мышь хомяк|hamster;animal face pet|햄스터 얼굴;동물 애완동물 얼굴 햄스터
морда кролика;домашнее животное зайчик кролик морда|rabbit face;animal bunny face pet rabbit|토끼 얼굴;동물 버니 애완동물 얼굴 토끼 토끼띠
кролик;белый домашнее животное зайчик заяц|rabbit;animal bunny pet|토끼;동물 버니 애완동물 토깽이
еж;ежик животное иголка иголки колючий колючки|hedgehog;animal spiny|고슴도치;가시 뾰족뾰족
летучая мышь;вампир животное летучая мышь|bat;animal vampire|박쥐;동물 뱀파이어
морда медведя;бурый животное медведь морда|bear;animal face grizzly growl honey|곰 얼굴;곰 곰돌이 꿀 동물 으르렁거리는 회색곰
морда белого медведя;белый медведь животное медведь полярный медведь северный полюс|polar bear;animal arctic bear polar white|북극곰;곰 동물 백곰 북극 흰곰
морда коалы;австралия животное коала медведь морда эвкалипт|koala;animal australia bear down face marsupial under|코알라;동물 오스트레일리아 유대목 호주
морда панды;животное медведь морда панда|panda;animal bamboo face|판다 얼굴;대나무 동물 얼굴 판다 판다곰
ленивец;животное лень медленно медленный спать|sloth;lazy slow|나무늘보;게으른 느린
выдра;вода животное играть ловить рыбалка|otter;animal fishing playful|수달;낚시 물고기 사냥 장난꾸러기
кенгуру;австралия животное скакать сумка сумчатое сумчатые|kangaroo;animal joey jump marsupial|캥거루;동물 새끼 캥거루 유대목 동물 점프 호주
следы животного;животное лапы отпечатки следы|paw prints;feet paw paws print prints|곰발바닥;곰발자국 동물 동물 발자국 발
индейка;благодарение благодарения индюк крылья птица|turkey;bird gobble thanksgiving|칠면조;새 추수감사절 터키
курица;голова петух птица цыпленок|chicken;animal bird ornithology|닭;동물 암탉 치킨
цыпленок в яйце;вылупился желтый цыпленок яйцо|hatching chick;animal baby bird chick egg hatching|알에서 깬 병아리;갓 태어난 병아리 계란 동물 병아리 새끼 조류
цыпленок боком;голова голова цыпленка клюв маленький цыпленок|baby chick;animal baby bird chick ornithology|병아리;동물 아기 병아리 조류
птица;голова голубь|bird;animal ornithology|새;동물 조류 조류학
пингвин;антарктика арктика голова животное зоопарк птица|penguin;animal antarctica bird ornithology|펭귄;남극 동물 새 조류
голубь;белый мир полет преданность чистота|dove;bird fly ornithology peace|비둘기;날다 새 조류 평화
орел;птица хищник|eagle;animal bird ornithology|독수리;동물 새 조류
утка;птица селезень|duck;animal bird ornithology|오리;동물 새 조류
лебедь;белый лебедь водоплавающее гадкий утенок птица|swan;animal bird cygnet duckling ornithology ugly|백조;동물 못난 아기 오리 새끼 백조 조류
сова;мудрость птица филин|owl;animal bird ornithology wise|부엉이;새 올빼미 조류 현명한
фламинго;птица розовый тропики тропическая тропический|flamingo;animal bird flamboyant ornithology tropical|홍학;열대 플라밍고
павлин;веер красивый перья птица хвост цветной|peacock;animal bird colorful ornithology ostentatious peahen pretty proud|공작;뽐내는 수컷 공작 조류 화려한
попугай;ара говорить говорящий пират птица птица-говорун|parrot;animal bird ornithology pirate talk|앵무새;말하는 새 조류 해적
голова лягушки;голова жаба зеленая лягушка морда|frog;animal face|개구리 얼굴;개구리 동물 얼굴
крокодил;аллигатор зеленый|crocodile;animal zoo|악어;동물 동물원 크로커다일
черепаха;зеленая|turtle;animal terrapin tortoise|거북이;거북 동물
ящерица;зеленая рептилия|lizard;animal reptile|도마뱀;동물 파충류
змея;гадюка змееносец знак зодиак опасность яд|snake;animal bearer ophiuchus serpent zodiac|뱀;동물 뱀주인자리 별자리
дракон;голова зеленый дракон змея морда сказка фентези фэнтези|dragon;animal fairy fairytale knights tale|용;기사 동물 동화 드래곤
зауропод;брахиозавр бронтозавр динозавр диплодок|sauropod;brachiosaurus brontosaurus dinosaur diplodocus|초식 공룡;공룡 뇌룡 디플로도쿠스 브라키오사우루스 브론토사우루스
ти-рекс;динозавр рекс ти-рекс тираннозавр|t-rex;dinosaur rex t t-rex tyrannosaurus|티라노사우루스;t 렉스 공룡 티라노사우르스 렉스 티렉스
кит с фонтанчиком;брызги вода кит|spouting whale;animal beach face ocean spouting whale|물 뿜는 고래;고래 동물 바다 얼굴 콸콸 해변
дельфин;вода море океан пляж|dolphin;animal beach flipper ocean|돌고래;동물 바다 지느러미 해변
тюлень;животное морской котик морской лев нерпа океан|seal;animal lion ocean sea|물개;동물 바다 바다사자 해양
рыба;гороскоп знак зодиака зодиак рыбалка рыбы|fish;animal dinner fishes fishing pisces zodiac|물고기;낚시 동물 물고기자리 별자리 생선 저녁식사
тропическая рыба;рыба тропики экзотическая|tropical fish;animal fish fishes tropical|열대어;동물 물고기 열대지방
рыба-еж;еж иголки рыба|blowfish;animal fish|복어;동물 물고기
акула;рыба хищник|shark;animal fish|상어;동물 물고기 바다생물 어류
осьминог;океан спрут щупальца|octopus;animal creature ocean|문어;동물 바다 생물
раковина;моллюск ракушка спираль улитка|spiral shell;animal beach conch sea shell spiral|달팽이집;달팽이 껍질 동물 소라 소라고둥 조개껍데기
краб;знак зодиак клешни рак|crab;cancer zodiac|꽃게;게 게자리 별자리 크랩
улитка;медленно ползти раковина|snail;animal escargot garden nature slug|달팽이;동물 슬러그 에스카르고 자연 정원
бабочка;красота мотылек насекомое|butterfly;insect pretty|나비;곤충 날개 이쁜
гусеница;жук многоножка насекомое сороконожка|bug;animal garden insect|송충이;곤충 동물 벌레 정원
муравей;насекомое|ant;animal garden insect|개미;곤충 동물 벌레 정원
пчела;жало желто-черная мед насекомое природа|honeybee;animal bee bumblebee honey insect nature spring|꿀벌;곤충 꿀 동물 벌 범블비 봄 자연
божья коровка;божья жук жучок коровка насекомое природа сад|lady beetle;animal beetle garden insect lady ladybird ladybug nature|무당벌레;동물 딱정벌레 벌레 자연
паук;насекомое черная вдова|spider;animal insect|거미;곤충 벌레 스파이더
букет;любовь подарок поздравление праздник розы романтика свидание тюльпаны цветы|bouquet;anniversary birthday date flower love plant romance|꽃다발;기념일 꽃 데이트 로맨스 부케 사랑 생일 식물 연애
цветок вишни;мальва сакура цвести цветок|cherry blossom;blossom cherry flower plant spring springtime|벚꽃;꽃 꽃송이 꽃이 피는 벚꽃놀이 봄 식물
роза;бутон валентинка красная красота любовь растение цветок элегантность|rose;beauty elegant flower love plant red valentine|장미꽃;꽃 발레타인 사랑 식물 아름다움 우아한
увядший цветок;завяла лепесток роза увядший цветок|wilted flower;dying flower wilted|시든 꽃;꺾인 고개 꽃 시든 시들어 가는 시듦
подсолнух;солнце цветок|sunflower;flower outdoors plant sun|해바라기;꽃 식물 야외 해
тюльпан;цвести цветок|tulip;blossom flower growth plant|튤립;꽃 꽃이 피는 식물
елка;вечнозеленое дерево дерево ель лес новый год|evergreen tree;christmas evergreen forest pine tree|소나무;나무 상록수 크리스마스 트리
пальма;дерево тропики|palm tree;beach palm plant tree tropical|야자수;나무 열대 나무 열대지방 해변
кактус;зеленое колючки мексика растение текила|cactus;desert drought nature plant|선인장;가뭄 나무 사막 식물
веточка;ветка листья трава|herb;leaf plant|풀;식물 잎 잎사귀 허브
четырехлистный клевер;клевер удача четыре|four leaf clover;4 clover four four-leaf irish leaf lucky plant|네잎클로버;4 식물 아이리쉬 잎 클로버 행운
кленовый лист;клен красный лист осень|maple leaf;falling leaf maple|단풍잎;낙옆 메이플 이파리 잎 잎사귀
падающие листья;листопад листья осень|fallen leaf;autumn fall fallen falling leaf|낙엽;가을 단풍잎 떨어지는 이파리 잎 잎사귀
гриб;мухомор несъедобный поганка ядовитый|mushroom;fungus toadstool|버섯;균류 나무 독버섯 식물
виноград;ветвь винограда виноградина сок фрукт|grapes;dionysus fruit grape|포도;과일 디오니소스
арбуз;растение фрукт ягода|watermelon;fruit|수박;과일
мандарин;апельсин клементин фрукт цитрус цитрусовый|tangerine;c citrus fruit nectarine orange vitamin|귤;감귤 과일 밀감 비타민 c 오렌지 천도복숭아
лимон;кислый фрукт цитрус цитрусовый|lemon;citrus fruit sour|레몬;과일 시큼한 시트러스
банан;фрукт|banana;fruit potassium|바나나;과일 포타슘
ананас;фрукт|pineapple;colada fruit pina tropical|파인애플;과일 열대지방 콜라다
манго;еда сладкий тропики тропический фрукт|mango;food fruit tropical|망고;과일 식품 열대 과일 음식
красное яблоко;зрелое красное фрукт яблоко|red apple;apple diet food fruit health red ripe|빨간 사과;건강 과일 다이어트 빨간 사과 식품 음식
груша;фрукт|pear;fruit|배;과일
персик;нектарин фрукт|peach;fruit|복숭아;과일
вишня;вишни дерево плоды фрукт черешни черешня|cherries;berries cherry fruit red|체리;과일
клубника;земляника ягода|strawberry;berry fruit|딸기;과일 베리
голубика;голубой черника ягода|blueberries;berries berry bilberry blue blueberry food fruit|블루베리;과일 베리 월귤나무 음식
киви;еда фрукт|kiwi fruit;food fruit kiwi|키위;과일 식품 음식
помидор;овощ томат ягода|tomato;food fruit vegetable|토마토;과일 식품 야채 음식 채소
кокос;кокосы орех пальма пина колада|coconut;colada palm piña|코코넛;야자수 피냐 콜라다
авокадо;еда фрукт|avocado;food fruit|아보카도;과일 식품 아보카드 열매 음식
баклажан;овощ синенькие синенький|eggplant;aubergine vegetable|가지;야채 채소
морковь;еда морковка овощ|carrot;food vegetable|당근;식품 음식 채소
кукурузный початок;кукуруза початок|ear of corn;corn crops ear farm maize maze|옥수수;농작물 농장 미로 식물 옥수수 한 자루 콘
острый перец;красный острый перец растение чили|hot pepper;hot pepper|홍고추;고추 매운 빨간 고추
огурец;еда зелень овощ огурчик соленье|cucumber;food pickle vegetable|오이;식품 음식 채소 피클
брокколи;капуста|broccoli;cabbage wild|브로콜리;양배추
чеснок;вкус головка готовить еда запах приправа специя чесночный|garlic;flavoring|마늘;조미료
арахис;еда овощ орех|peanuts;food nut peanut vegetable|땅콩;견과류 넛츠 식품 야채 음식
хлеб;батон буханка|bread;carbs food grain loaf restaurant toast wheat|빵;레스토랑 식당 식빵 식품 토스트 한덩이 호밀
круассан;еда рогалик французский хлеб|croissant;bread breakfast crescent food french roll|크루아상;빵 식품 음식 초승달 모양 롤 프랑스
крендель;брецель бублик закрученный претцель|pretzel;convoluted twisted|프레첼;구불구불한 꼬은
блины;блинчики еда масленица оладьи оладья|pancakes;breakfast crêpe food hotcake pancake|팬케이크;식품 음식 크레페 핫케이크
сыр;дырки желтый кусок|cheese wedge;cheese wedge|치즈 조각;치즈 치즈 덩어리
мясо на косточке;кость мясо рулька|meat on bone;bone meat|고기;고기 덩어리 뼈
куриная ножка;еда кость курица нога окорочок птица|poultry leg;bone chicken drumstick hungry leg poultry turkey|닭다리;고기 다리 닭고기 배고픔 뼈 치킨 칠면조
гамбургер;бургер бутерброд сэндвич фастфуд|hamburger;burger eat fast food hungry|햄버거;배고픔 버거 식품 음식 패스트푸드
картофель фри;картофель картошка фастфуд фри|french fries;fast food french fries|감자튀김;식품 음식 패스트푸드 프렌치 프렌치 프라이 프렌치프라이
пицца;кусок кусок пиццы перекус сыр|pizza;cheese food hungry pepperoni slice|피자;배고픔 식품 음식 조각 치즈 페페로니 피자 한 조각
хот-дог;в тесте горчица перекус сосиска тесто|hot dog;dog frankfurter hot hotdog sausage|핫도그;소세지 소시지 프랑크푸르트 소시지
сэндвич;бутерброд сендвич хлеб|sandwich;bread|샌드위치;빵
тако;кухня мексика мексиканская кухня перекус|taco;mexican|타코;멕시칸 멕시코 요리
яйцо;еда завтрак скорлупа|egg;breakfast food|달걀;계란 식품 음식
яичница на сковороде;глазунья жарить желток завтрак сковорода яичница яйцо|cooking;breakfast easy egg fry frying over pan restaurant side sunny up|프라이팬;계란 계란 프라이 레스토랑 식당 써니사이드업 아침식사 요리 팬
кастрюля с горячей едой;горячая еда горячее кастрюля обед первое суп тарелка с горячей едой|pot of food;food pot soup stew|국;수프 스튜 식품 음식 음식 한 그릇 찌개 탕
овощной салат;еда овощи овощная нарезка огород салат урожай|green salad;food green salad|야채샐러드;건강 그린 샐러드 식품 야채 음식 채소
попкорн;кукуруза стакан|popcorn;corn movie pop|팝콘;영화
онигири;рис рисовый шар рисовый шарик шарик япония|rice ball;ball food japanese rice|삼각 김밥;뭉치 밥 식품 음식 일본
лапша;доширак локшина миска обед пар чашка|steaming bowl;bowl chopsticks food noodle pho ramen soup steaming|국수;그룻 김이 나는 라면 면 수프 식품 쌀국수 음식 젓가락
спагетти;вермишель лапша макаронные изделия макароны паста|spaghetti;food meatballs pasta restaurant|스파게티;레스토랑 면 미트볼 식당 식품 음식 이탈리안 파스타
суши;кухня япония|sushi;food|초밥;스시 식품 음식 일식
печенье с предсказанием;гадание оракул печенье предсказание|fortune cookie;cookie fortune prophecy|포츈 쿠키;예언 포춘 쿠키
мороженое в стаканчике;ванильное мороженое вафельный стаканчик вафля десерт мороженое мягкое мороженое рожок|soft ice cream;cream dessert food ice icecream restaurant serve soft sweet|소프트 아이스크림;달콤 디저트 레스토랑 식당 식품 아이스크림 아이스크림 콘 음식 콘 아이스크림 크림
пончик;глазурь пирожок сладкое|doughnut;breakfast dessert donut food sweet|도넛;달콤 디저트 식품 음식 초코 도넛
печенье;выпечка десерт сладкое сладость|cookie;chip chocolate dessert sweet|쿠키;달콤 초코 쿠키 초코칩 쿠키 초콜렛 칩
торт ко дню рождения;выпечка день рождения отмечать пирог праздник с днем рождения свечи свечки сладкое торт|birthday cake;bday birthday cake celebration dessert happy pastry sweet|생일 케이크;달콤 디저트 생일 생일축하 생일케이크 축하 케이크 페스츄리
кусочек торта;выпечка десерт крем сладкая торт|shortcake;cake dessert pastry slice sweet|조각 케익;달콤 디저트 쇼트케이크 조각케이크 케이크 페스츄리
капкейк;выпечка десерт еда кекс корзиночка с кремом пирожное сахар сладости|cupcake;bakery dessert sprinkles sugar sweet treat|컵케이크;디저트 베이커리 설탕 스프링클
шоколад;десерт какао плитка шоколада сладость шоколадка|chocolate bar;bar candy chocolate dessert halloween sweet tooth|초콜렛;단 음식을 좋아함 달콤 바 초코 초코바 캔디 할로윈
конфета;леденец обертка сладкая сладость фантик|candy;cavities dessert halloween restaurant sweet tooth wrapper|사탕;단 음식을 좋아함 달콤 디저트 레스토랑 식당 캔디 포장 할로윈
леденец;конфета конфета на палочке леденец на палочке на палочке палочка радуга сладкий сладость|lollipop;candy dessert food restaurant sweet|롤리팝;달콤 레스토랑 막대 사탕 사탕 식당 식품 음식 제과점 캔디
мед;бочонок бочонок меда горшок горшок с медом|honey pot;barrel bear food honey honeypot jar pot sweet|꿀;곰 꿀단지 꿀통 단지 달콤 배럴 음식
бутылочка с соской;бутылка дети кормить молоко новорожденный прикорм сосать соска|baby bottle;babies baby birth born bottle drink infant milk newborn|젖병;갓난아기 마시는 병 아기 우유 음료 젖먹이 태어난
горячий напиток;горячий кипяток кофе напиток пар чаепитие чай|hot beverage;beverage cafe caffeine chai coffee drink hot morning steaming tea|뜨거운 음료;김 뜨거움 아침 음료 차 카페 카페인 커피
чашка без ручки;зеленый чай чашка чашка зеленого чая чашка чая|teacup without handle;beverage cup drink handle oolong tea teacup|차;손잡이 없는 찻잔 우롱 음료 찻잔 찻집 컵
шампанское;бутылка вино игристое отмечать праздновать пробка|bottle with popping cork;bar bottle cork drink popping|코르크가 튀어나오고 있는 병;바 병 술 와인 와인병 음료 코르크 팡 튀어오르는
бокал вина;алкоголь бокал вино красное вино|wine glass;alcohol bar beverage booze club drink drinking drinks glass restaurant wine|와인잔;글래스 바 술 와인 와인글라스 와인바 음료 음주 클럽
коктейль;бар бокал напиток|cocktail glass;alcohol bar booze club cocktail drink drinking drinks glass mad martini men|칵테일;마티니 매드 맨 술 음료 칵테일글라스 칵테일바 칵테일잔 클럽
кружка пива;кружка пена пенное пивная кружка пиво|beer mug;alcohol ale bar beer booze drink drinking drinks mug octoberfest oktoberfest pint stein summer|맥주잔;500잔 독일 맥주 맥주컵 바 서머에일 술 술집 옥토버페스트 음료 음주 파인트 호프
чокающиеся бокалы;бокал годовщина звон напиток отмечать праздник праздновать шампанское|clinking glasses;celebrate clink clinking drink glass glasses|건배하는 샴페인 잔;건배 술 음료 잔 짠 축하
стакан с соломинкой;вода газировка кола минеральная вода напиток питье сок стакан с газировкой стаканчик с трубочкой|cup with straw;cup drink juice malt soda soft straw water|빨대와 컵;물 소다 소프트 드링크 음료 주스
чай с шариками;баббл бабл боба чай еда жемчужный молоко напиток чай шарик|bubble tea;boba bubble food milk pearl tea|버블티;대만 버블 보바 우유 음식 차 타이완 티 펄
европа и африка на земном шаре;африка глобус европа европа и африка на земном шаре земля земной шар шар|globe showing europe-africa;africa earth europe europe-africa globe showing world|유럽과 아프리카가 보이는 지구;글로벌 세계 아프리카 유럽 지구 지구본
америка на земном шаре;америка глобус земной мир шар|globe showing americas;americas earth globe showing world|미대륙이 보이는 지구;글로벌 미국이 보이는 지구 미대륙 미주 세계 아메리카 지구 지구본
азия и австралия на земном шаре;австралия азия азия и австралия на земном шаре глобус земля земной шар шар|globe showing asia-australia;asia asia-australia australia earth globe showing world|아시아와 호주가 보이는 지구;글로벌 세계 아시아 월드 지구 지구본 호주
карта мира;атлас карта мир страны|world map;map world|세계 지도;세계 지도
компас;магнит навигация направление ориентирование поход путешествие путь света стороны турист|compass;direction magnetic navigation orienteering|나침반;길찾기 네비게이션 오리엔티어링 자석
гора со снежной шапкой;вершина гора снег|snow-capped mountain;cold mountain snow snow-capped|눈 덮인 산;눈 산 설산 추위
вулкан;извержение вулкана кратер лава|volcano;eruption mountain nature|화산;볼케이노 산 자연 폭발
кемпинг;лагерь палатка поход|camping;camping|캠핑;텐트
пляж;зонт лето море остров отпуск пальма песок пляжный солнце|beach with umbrella;beach umbrella|파라솔이 있는 해변;우산 파라솔 해변
остров;кокос лето море необитаемый отпуск пальма пустыня|desert island;desert island|사막 섬;사막 섬
национальный парк;заповедник парк природа|national park;national park|국립공원;공원 국립
дом;дача домашний здание родной стены|house;building country heart home ranch settle simple suburban suburbia where|집;건물 교외 마음이 머무는 곳 빌딩 시골집 정착 주택 주택 수리
дом с садом;дача дом загородный крыша сад стены усадьба|house with garden;building country garden heart home house ranch settle simple suburban suburbia where|정원이 있는 집;교외 마음이 머무는 곳 시골집 정원 정원이 있는 주택 정착 주택 주택 수리
замок;башни крепость укрепение форт|castle;building european|유럽 성;건물 궁전 빌딩 성 유럽
токийская башня;архитектура башня вышка телебашня телевышка токио|tokyo tower;tokyo tower|도쿄 타워;도쿄 타워 탑
статуя свободы;нью-йорк свобода статуя статуя свободы факел|statue of liberty;liberty new ny nyc statue york|자유의 여신상;뉴욕 동상 여신상 자유
палатка;кемпинг лагерь поход тент|tent;camping|텐트;캠프 캠핑
звездная ночь;город звездная звезды месяц ночной ночь|night with stars;night star stars|밤하늘 별;밤 별 야경
восход;вечер заря лучи пейзаж рассвет солнце утро|sunrise;morning nature sun|일출;아침 자연 해 해가 뜸
закат в городе;вечер вечерний высотки город закат заход многоэтажки небоскреб солнце|cityscape at dusk;at building city cityscape dusk evening landscape sun sunset|도시 야경;건물 노을 도시 빌딩 선셋 야경 일몰 저녁 해 해질녘
закат;вечер высотные город дома заход небоскреб романтика солнце|sunset;building dusk sun|일몰;건물 노을 도시에 해가 짐 빌딩 해 해가 짐 해질녘 황혼
лошадь на карусели;аттракцион карусель лошадка лошадь|carousel horse;carousel entertainment horse|회전 목마;놀이공원 목마 엔터테인먼트 유원지
колесо обозрения;аттракцион веселье обозрения чертово|ferris wheel;amusement ferris park theme wheel|관람차;놀이공원 대관람차 유원지
американские горки;американские аттракцион горка горки|roller coaster;amusement coaster park roller theme|롤러코스터;놀이공원 롤러 유원지 코스터
цирковой шатер;цирк цирковой шапито шатер|circus tent;circus tent|서커스;텐트
паровоз;вагон локомотив поезд|locomotive;caboose engine railway steam train trains travel|기관차;교통수단 기차 엔진 여행 증기 카부스 트레인
поезд;дорога ж/д железная дорога транспорт|train;arrived choo railway|기차;도착 철도 칙칙폭폭
автобус;маршрутка мини автобус общественный транспорт транспорт школьный автобус|bus;school vehicle|버스;교통수단 차 학교
машина скорой помощи;больница врачи машина помощь скорая|ambulance;emergency vehicle|구급차;교통수단 앰뷸런스
пожарная машина;машина огонь пожар пожарная пожарные спасатели|fire engine;engine fire truck|소방차;엔진 트럭 화재
полицейская машина;машина милиция патруль полицейские полиция|police car;5–0 car cops patrol police|경찰차;5–0 경찰 차
такси;водитель желтое такси машина транспорт убер шашечки|taxi;cab cabbie car drive vehicle yellow|택시;교통수단 노란 택시 운전 자동차 차
автомобиль;машина транспорт|automobile;car driving vehicle|자동차;교통수단 승용차 운전 차량
трактор;сельское техника транспорт хозяйство|tractor;vehicle|트랙터;교통수단 차량
гоночный автомобиль;автомобиль гонки скорость спортивный автомобиль|racing car;car racing zoom|경주용 자동차;레이싱 레이싱카 쌩 차
мотоцикл;байк гонки опасность скорость|motorcycle;racing|오토바이;경주 레이싱 모터사이클
скутер;мопед мотороллер транспорт|motor scooter;motor scooter|스쿠터;모터 오토바이 전동
велосипед;велик колеса крутить педали педали прокатиться руль спорт транспорт|bicycle;bike class cycle cycling cyclist gang ride spin spinning|자전거;교통수단 라이드 바이크 바이크 갱 사이클링 스피닝 스핀 클래스
самокат;колеса руль транспорт|kick scooter;kick scooter|킥보드;스쿠터 씽씽카 킥
мигалка;красная полиция проблесковый маячок сигнальные огни сирена экстренная ситуация|police car light;alarm alert beacon car emergency light police revolving siren|사이렌;경고 경보 경찰 경찰차 사이렌 비상 삐용삐용 알람 차
вертикальный светофор;перекресток свет светофор|vertical traffic light;drove intersection light signal stop stoplight traffic vertical|세로 신호등;교차로 교통 빛 세로 수직 신호등 운전 정지 신호 표시
якорь;корабль|anchor;ship tool|닻;도구 배 앵커 항해
парусник;кораблик лодка отдых парус яхта|sailboat;boat resort sailing sea yacht|돛단배;배 범선 세일링 요트
катер;вода двигатель круиз лодка море мотор яхта|speedboat;billionaire boat lake luxury millionaire summer travel|쾌속정;럭셔리 보트 선박 억만장자 여름 여행 호수
корабль;груз круиз лайнер морской пароход перевозки судно титаник|ship;boat passenger travel|선박;바다 배 승객 여행 타이타닉
самолет;воздух крылья перевозки|airplane;aeroplane fly flying jet plane travel|비행기;비행 여행 제트 항공
вертолет;винт воздух лопасти транспорт|helicopter;copter roflcopter travel vehicle|헬리콥터;교통수단 로플콥터 여행 콥터 헬기
спутник;космос|satellite;space|인공위성;우주
ракета;быстро взлет космос скорость|rocket;launch rockets space travel|로켓;로케트 발사 여행 우주
летающая тарелка;инопланетный гость инопланетяне марсианин нло пришелец пришельцы тарелка|flying saucer;aliens extra flying saucer terrestrial ufo|비행접시;ufo 외계인 우주 생명체
багаж;путешествие чемодан|luggage;bag packing roller suitcase travel|여행용 가방;여행 짐 짐싸기
время пошло;время песок песочные часы|hourglass not done;done flowing hourglass hours not sand timer waiting yolo|시간이 남은 모래시계;기다림 모래 모래가 떨어지는 모래시계 모래시계 시간 욜로 타이머
наручные часы;время запястье наручные рука часы|watch;clock time|시계;손목 시계 시간
будильник;время заводить звенит напоминание подъем сигнал часы|alarm clock;alarm clock hours hrs late time waiting|알람 시계;늦은 대기 시간 시계 알람
секундомер;время кнопка стрелки таймер точность часы|stopwatch;clock time|스톱워치;시간 시계
полумесяц;луна месяц|crescent moon;crescent moon ramadan space|초승달;달 라마단 우주
новая луна с лицом;лицо луна луна с лицом молодая луна с лицом новая луна новолуние темная черная луна|new moon face;face moon new space|얼굴이 있는 삭;뉴문 달 달님 달위에 얼굴 삭 얼굴 우주
луна в первой четверти с лицом;лицо луна месяц небо половинка луны четвертинка луны четверть четверть луны|first quarter moon face;face first moon quarter space|얼굴이 있는 초승달;달 달님 얼굴 우주
солнце;жарко лучи планета погода|sun;bright rays space sunny weather|태양;날씨 더움 맑음 해 화창한
солнце с лицом;лицо небо солнце|sun with face;beach bright day face heat shine sun sunny sunshine weather|얼굴이 있는 해;날씨 낮 눈부신 밝은 얼굴 열기 해 방긋 해님 햇빛
планета с кольцом;кольца кольцо космос планета сатурн|ringed planet;planet ringed saturn saturnine|고리가 있는 행성;토성 행성
желтая звезда;астрономия желтая звезда звезды|star;astronomy medium stars white|별;천문학 화이트 미디엄 별 흰색 미디엄 별
сияющая звезда;звезда свет сияние|glowing star;glittery glow glowing night shining sparkle star win|반짝이는 별;눈부시는 반짝거리는 반짝반짝 반짝이다 반짝임 밤 별 빛나는 승리
облако;небо туча|cloud;weather|구름;날씨 흐림
дождь;осадки туча|cloud with rain;cloud rain weather|비구름;구름 날씨 비
торнадо;ветер вихрь катастрофа смерч ураган|tornado;cloud weather whirlwind|토네이도;구름 날씨 소용돌이 태풍
радуга;дождь осадки погода природа цвета|rainbow;gay genderqueer glbt glbtq lesbian lgbt lgbtq lgbtqia nature pride queer rain trans transgender weather|무지개;게이 날씨 레인보우 레즈비언 양성애자 자연 젠더퀴어 트랜스 트랜스젠더 프라이드
зонт;вода дождь зонтик осадки открытый зонт погода|umbrella;clothing rain|우산;비
высокое напряжение;буря высоковольтное гром молниеносный молния напряжение опасность электричество|high voltage;danger electric electricity high lightning nature thunder thunderbolt voltage zap|고압 주의;고압 고압 경고 메신저 번개 벼락 위험 자연 잽 전기 전력 전압
снежинка;зима небо рисунок снег снежок холод холодно|snowflake;cold snow weather|눈송이;날씨 눈 추위
снеговик;снег снеговичок снежная баба снежная скульптура фигура человек человечек|snowman without snow;cold man snow snowman|스노우맨;겨울 내리는 눈 없이 눈사람 눈 눈사람 추위
комета;космос метеор метеорит метеоритный дождь небо планета|comet;space|혜성;우주
огонь;костер очаг пламя|fire;af burn flame hot lit litaf tool|불;도구 뜨거운 불꽃 화끈한 화재
волна;вода море морская пена океан серфинг|water wave;nature ocean surf surfer surfing water wave|파도;물결 바다 서퍼 서핑 서핑하는 사람 자연 풍랑
тыква-фонарь;праздник тыква фонарь из тыквы хеллоуин хэллоуин|jack-o-lantern;celebration halloween jack lantern pumpkin|할로윈;등 잭 잭오랜턴 할로윈 장식 핼러윈 호박
новогодняя елка;елка новый год праздник рождество|christmas tree;celebration christmas tree|크리스마스 트리;축하 크리스마스
фейерверк;пиротехника праздник салют свет шум|fireworks;boom celebration entertainment yolo|불꽃놀이;불꽃 축제 엔터테인먼트 욜로 축하 쾅
бенгальский огонь;искры новый год огонь праздник салют|sparkler;boom celebration fireworks sparkle|불꽃;번쩍 불꽃 축제 축하 쾅 폭죽
блестки;блестка звезда звезды искры мерцание свет|sparkles;* magic sparkle star|블링블링;마술 매직 반짝거림 반짝반짝 별
воздушный шарик;веревочка воздух воздушный праздник шарик|balloon;birthday celebrate celebration|풍선;기념 생일 축하 파티
хлопушка;бабах веселье вечеринка день рождения мишура поздравление праздник|party popper;awesome birthday celebrate celebration excited hooray party popper tada woohoo|파티;생일 신나는 우후 짠 축하
конфетти;вечеринка праздник|confetti ball;ball celebrate celebration confetti party woohoo|박 터트리기;공 기념 색종이 꽃가루처 야호 축하 파티
бантик;бант волосы лента одежда праздник|ribbon;celebration|리본;축하
подарок;бант бантик год день коробка новый праздник рождения рождество|wrapped gift;birthday bow box celebration christmas gift present surprise wrapped|선물;놀람 박스 축하 크리스마스 포장
билет;билетик вход квиток концерт пропуск самолет театр транспорт услуги|ticket;admission stub|티켓;공연 엔터테인먼트 입장 표 표 확인
кубок;победа приз трофей чемпион|trophy;champion champs prize slay sport victory win winning|트로피;상 스포츠 승리 우승 챔스 챔피온
спортивная медаль;достижение медаль место победа спорт|sports medal;award gold medal sports winner|스포츠 메달;경기 금메달 메달 스포츠 승자 어워드
золотая медаль;золото медаль место первое место победа победители победитель чемпион чемпионы|1st place medal;1st first gold medal place|금메달;골드 메달 일등
серебряная медаль;второе место медаль серебро|2nd place medal;2nd medal place second silver|은메달;2등 메달 실버 이등 준우승
бронзовая медаль;бронза медаль третье место|3rd place medal;3rd bronze medal place third|동메달;메달 브론즈 삼등
футбол;игра мяч спорт футбольный|soccer ball;ball football futbol soccer sport|축구공;공 메시 사커 스포츠 축구 호날두
баскетбол;баскетбольный игра кольцо мяч спорт|basketball;ball hoop sport|농구;공 농구 링 농구공 스포츠 운동
волейбол;волейбольный игра мяч спорт|volleyball;ball game|배구공;게임 경기 공 배구
американский футбол;американский игра мяч спорт футбол|american football;american ball bowl football sport super|미식축구공;미국 미식 미식축구 슈퍼볼 스포츠 운동 축구
теннис;игра мяч мячик ракетка спорт теннисная теннисный|tennis;ball racquet sport|테니스;공 라켓 스포츠 운동
боулинг;игра кегли спорт страйк шар шары|bowling;ball game sport strike|볼링;게임 공 볼링공 볼링핀 스트라이크 스포츠
настольный теннис;мяч мячик пинг-понг ракетка стол теннис шарик|ping pong;ball bat game paddle ping pingpong pong table tennis|탁구;게임 공 탁구공 탁구채 핑퐁
бадминтон;волан воланчик игра ракетка спорт|badminton;birdie game racquet shuttlecock|배드민턴;라켓 배드민턴채 버디 셔틀콕
боксерская перчатка;бокс боксерская перчатка спорт|boxing glove;boxing glove|권투 글러브;권투 글러브 복싱 스포츠
спортивное кимоно;боевые искусства дзюдо карате тхэквондо форма|martial arts uniform;arts judo karate martial taekwondo uniform|도복;가라데 무술 유니폼 유도 태권도 합기도
гольф;игра лунка поле спорт флаг флажок|flag in hole;flag golf hole sport|골프;구멍 홀 홀에 깃발
удочка с рыбой;крючок леска наживка рыба рыбалка спининг удочка улов|fishing pole;entertainment fish fishing pole sport|낚싯대;낚시 물고기 스포츠 엔터테인먼트
лыжи;горные лыжи горы склон снег спорт трасса|skis;ski snow sport|스키;눈 스키 부츠 스포츠 운동
мишень;дартс доска дротик попадание|bullseye;bull dart direct entertainment game hit target|과녁 명중;게임 과녁 다트 명중 목표 양궁 엔터테인먼트 화살
воздушный змей;ветер змей игра летать парить|kite;fly soar|연;날리기 연날리기 활공
хрустальный шар;будущее волшебство гадание магия предсказание хрусталь шар|crystal ball;ball crystal fairy fairytale fantasy fortune future magic tale tool|수정 구슬;구슬 도구 동화 마술 수정 예언 운세 판타지
волшебная палочка;волшебник волшебство колдунья магия фокус|magic wand;magic magician wand witch wizard|마술 지팡이;마녀 마법사 마술 마술사 지팡이 지휘봉
видеоигры;play playstation station игры компьютер компьютерные приставка|video game;controller entertainment game video|비디오 게임;게임 게임패드 엔터테인먼트 컨트롤러
джойстик;видеоигра видеоигры игра игровая приставка игры компьютер компьютерная приставка приставка|joystick;game video videogame|조이스틱;게임 비디오 게임 조종대
игровой автомат;автомат азарт деньги игровой игры казино|slot machine;casino gamble gambling game machine slot slots|슬롯 머신;갬블 게임 도박 슬롯 카지노 파칭코
игральная кость;игра кости кубик кубики|game die;dice die entertainment game|주사위;게임 경기 경기에서 짐 엔터테인먼트
пазл;головоломка досуг игра кусочек кусочек пазла мозаика собирать|puzzle piece;clue interlocking jigsaw piece puzzle|퍼즐;조각 조각퍼즐 직소 직소퍼즐
плюшевый мишка;игрушка медвежонок мишка мягкая игрушка плюшевая игрушка|teddy bear;bear plaything plush stuffed teddy toy|테디 베어;곰 곰인형 놀잇감 솜인형 장난감 테디
пешка;игра фигура шахматная фигура шахматы|chess pawn;chess dupe expendable pawn|체스 폰;소모품 체스 말 폰
джокер;игра карты|joker;card game wildcard|조커;게임 와일드카드 카드
маски;драма искусство комедия постановка премьера театр шекспир|performing arts;actor actress art arts entertainment mask performing theater theatre thespian|가면;공연 극장 마스크 배우 셰익스피어 엔터테인먼트 여배우 영화관 예술
палитра с красками;краски палитра рисовать творить художник|artist palette;art artist artsy arty colorful creative entertainment museum painter painting palette|팔레트;그림 그림 그리기 다채로운 미술 박물관 엔터테인먼트 예술 예술가 팔레트 예술적인 화가
очки;аксессуар глаза защита зрение одежда|glasses;clothing eye eyeglasses eyewear|안경;눈 안경류 의류
солнечные очки;аксессуар защита очки солнце солнцезащитные темные|sunglasses;dark eye eyewear glasses|선글라스;눈 안경 안경류 어두운
футболка;короткие одежда рубашка рукава|t-shirt;blue casual clothes clothing collar dressed shirt shopping tshirt weekend|티셔츠;쇼핑 옷 의류 주말 칼라 티 파란색
платье;женская одежда женское одежда|dress;clothes clothing dressed fancy shopping|원피스;드레스 쇼핑 옷 의류 차려입은 화려한
пакеты;магазины новое обновки покупки шопинг|shopping bags;bag bags hotel shopping|쇼핑백;가방 쇼핑 쇼핑가방 호텔
ранец;портфель рюкзак школа|backpack;backpacking bag bookbag education rucksack satchel school|학교 가방;가방 배낭 책가방 학생 가방
кроссовки;бег кеды обувь побежать пробежка спорт|running shoe;athletic clothes clothing fast kick running shoe shoes shopping sneaker tennis|운동화;달리기 러닝 러닝화 발차기 빠른 쇼핑 스니커즈 신발 육상 의류
туфли на каблуке;женщина каблук на каблуке обувь стиль туфли|high-heeled shoe;clothes clothing dress fashion heel heels high-heeled shoe shoes shopping stiletto woman|하이힐;구두 드레스 쇼핑 스틸레토 신발 여성용 구두 여성용 신발 여자 의류 패션
корона;голова королева король монарх царица царство царь|crown;clothing family king medieval queen royal royalty win|왕관;승리 여왕 왕 왕족 의류
цилиндр;магия мужчина одежда фокус черная черный шляпа|top hat;clothes clothing fancy formal hat magic top tophat|마술사 모자;격식차린 마술 마술사 실크해트 의류 탑햇 화려한
шапочка выпускника;бонет выпускник выпускной конфедератка шапочка|graduation cap;cap celebration clothing education graduation hat scholar|졸업 모자;교육 모자 의류 졸업 졸업생 졸업식 학자
помада;губы косметика макияж|lipstick;cosmetics date makeup|립스틱;데이트 연애 코스메틱 화장 화장품
кольцо;бриллиант драгоценный камень обручальное помолвка свадьба|ring;diamond engaged engagement married romance shiny sparkling wedding|반지;결혼 결혼식 눈이 부신 다이아몬드 로맨스 링 빛나는 약혼
драгоценный камень;алмаз драгоценность камень цена|gem stone;diamond engagement gem jewel money romance stone wedding|원석;결혼식 다이아몬드 돈 로맨스 보석 약혼
высокая громкость;высокая громкость динамик звук уровень|speaker high volume;high loud music sound speaker volume|스피커 소리 크게;높게 소리 소리 큼 소리 키우기 음악 크게
громкоговоритель;внимание звук обращение объявление рупор|loudspeaker;address communication loud public sound|확성기;메가폰 연설 커뮤니케이션 크게
колокольчик;будильник звонок колокол|bell;break church sound|종;교회 벨 소리 쉬는시간
нота;звук мелодия музыка|musical note;music musical note sound|음표;소리 음악
ноты;звуки мелодия музыка|musical notes;music musical note notes sound|노래 음표;소리 음악 음표
студийный микрофон;вокал звук микрофон музыка пение|studio microphone;mic microphone music studio|스튜디오 마이크;마이크 마이크로폰 사회자 마이크 스튜디오 음악
микрофон;звук караоке пение|microphone;karaoke mic music sing sound|마이크;가라오케 노래 노래방 소리 음악 행사
наушники;вкладыши гарнитура затычки звук капли музыка|headphone;earbud sound|헤드폰;소리 음악 감상 이어버드 이어폰
саксофон;инструмент музыка музыкальный инструмент|saxophone;instrument music sax|색소폰;악기 연주 음악
труба;духовой инструмент инструмент музыка музыкальный инструмент|trumpet;instrument music|트럼펫;악기 연주 음악
гитара;гитарист инструмент концерт музыка музыкальный рок|guitar;instrument music strat|기타;스트라토 스트라토캐스터 악기 연주 음악 통기타
клавишные;инструмент клавиши музыка музыкальный инструмент пианино рояль синтезатор|musical keyboard;instrument keyboard music musical piano|피아노;건반 악기 연주 음악
скрипка;инструмент музыка музыкальный инструмент смычковый смычок струнный инструмент струны|violin;instrument music|바이올린;스트라디바리우스 악기 연주 음악
барабан;инструмент музыка музыкальный инструмент палочки ударные|drum;drumsticks music|드럼;북 북채 음악
мобильный телефон;мобильник мобильный смартфон сотовый телефон|mobile phone;cell communication mobile phone telephone|휴대전화;모바일폰 셀폰 전화 커뮤니케이션 휴대폰
батарейка;аккумулятор батарея заряд уровень заряда|battery;battery|배터리;건전지 배터리 충전
ноутбук;компьютер портативный|laptop;computer office pc personal|노트북;pc 개인 랩탑 사무실 컴퓨터 피씨
компьютер;монитор настольный экран|desktop computer;computer desktop monitor|데스크톱 컴퓨터;데스크톱 모니터 컴퓨터
хлопушка-нумератор;дубль кино киносъемки нумератор нумератор с хлопушкой снято сцена хлопушка|clapper board;action board clapper movie|슬레이트;액션 영화 영화 촬영 클래퍼보드
телевизор;тв телевидение|television;tv video|텔레비전;tv 비디오 티비
фотоаппарат;съемка фото фотокамера|camera;photo selfie snap tbt trip video|카메라;동영상 비디오 사진 사진 촬영 셀카 스냅 여행 지난 시절
свеча;воск огонь пламя свет свечка тепло|candle;light|양초;빛 캔들
лампочка;идея лампа свет эврика электричество|light bulb;bulb comic electric idea light|전구;기발한 생각 빛 아이디어 아하 전기
книги;библиотека книжки много книг сессия стопка стопка книг учить читать экзамен|books;book education fantasy knowledge library novels reading school study|책 여러 권;공부 교육 도서관 독서 소설 지식 책 판타지 학교
газета;известия издание новости печать|newspaper;communication news paper|신문;뉴스 소식 소식지 소통 정보
мешок денег;банкноты деньги доллар доллары мешок миллион много|money bag;bag bank bet billion cash cost dollar gold million money moneybag paid paying pot rich win|돈주머니;10억 가방 내기 달러 돈가방 부자 승리 은행 주머니 지불 현금
банкнота с крылышками;бакс банкнота деньги доллар крылья летающая|money with wings;bank banknote bill billion cash dollar fly million money note pay wings|날개 달린 돈;날개 날아가는 돈 달러 돈 돈 날림 백만 손해 은행 지폐 페이 현금
конверт;письмо почта сообщение электронное|envelope;e-mail email letter|봉투;이메일 편지
посылка;доставка коробка почта|package;box communication delivery parcel shipping|소포;꾸러미 배송 소포 박스 소포 상자 커뮤니케이션 택배
карандаш;грифель простой рисовать|pencil;pencil|연필;필기도구
кисточка;кисть рисование щетина|paintbrush;painting|붓;페인트 브러쉬 페인트붓 페인팅
заметка;запись карандаш писать письмо|memo;communication media notes pencil|메모;노트 메모장 메모지 미디어 소통 연필
диаграмма роста;вверх диаграмма рост скачок схема тенденция улучшение|chart increasing;chart data graph growth increasing right trend up upward|상승하는 그래프;그래프 데이터 상승 그래프 상향 성장 오른쪽으로 상승 추세 트렌드 호황
канцелярская кнопка;бумага кнопка|pushpin;collage pin|압정;콜라주 핀
скрепка;бумаги канцелярия скрепить|paperclip;paperclip|클립;종이 클립
ножницы;инструмент резать|scissors;cut cutting paper tool|가위;기구 도구 자르기 종이
корзина для мусора;бумаги корзина корзина для бумаги мусор мусорка мусорная урна|wastebasket;can garbage trash waste|쓰레기통;휴지통
закрытый замок;закрытый замок затвор навесной замок|locked;closed lock private|자물쇠;락 사적인 잠금
ключ;закрыть открыть пароль|key;keys lock major password unlock|열쇠;잠금해제 중요 열쇠 패스워드
молоток;забить инструмент молот ремонт удар|hammer;home improvement repairs tool|망치;도구 주택 개조 주택 수리 해머
скрещенные мечи;битва два меча крестоносец крестоносцы мечи оружие рыцарь скрещение мечей скрещенные холодное оружие|crossed swords;crossed swords weapon|쌍검;검 교차된 검 두개 무기
щит;безопасность доспехи защита снаряжение|shield;weapon|방패;무기 보호
шестеренка;деталь зубчатое колесо шестерня|gear;cog cogwheel tool|톱니바퀴;기어 도구
магнит;магнетический магнит-подкова отрицательный подкова положительный притяжение|magnet;attraction horseshoe magnetic negative positive shape u|자석;u자 마그넷 말굽 자석 양극 음극 자력 편자
пробирка;лаборатория наука опыты химик химия эксперимент эксперименты|test tube;chemist chemistry experiment lab science test tube|시험관;과학 실험 연구실 화학 화학자
телескоп;астрономия звезды инструмент линза лупа планетарий планеты прибор увеличительное стекло|telescope;contact extraterrestrial science tool|망원경;과학 도구 발견 외계인 장비
шприц;инъекция кровь лечение медицина препарат прививка укол|syringe;doctor flu medicine needle shot sick tool vaccination|주사기;도구 독감 주사 백신 병원 아픔 의사 의학 주사 바늘 치료
пилюля;барбитураты капсула лекарство лечиться медикаменты препарат рецепт таблетка|pill;doctor drugs medicated medicine pills sick vitamin|알약;비타민 아픔 약 약물 의사 의학
дверь;вход входная выход двери дверная ручка закрытая проем|door;back closet front|문;도어 뒷문 앞문 웃장
тележка для покупок;магазин покупки тележка|shopping cart;cart shopping trolley|쇼핑카트;쇼핑 장보기 카트
истукан;голова лицо остров пасхи статуя|moai;face moyai statue stoneface travel|모아이;동상 리톱스 모아이상 석상 여행
значок предупреждения;восклицательный желтый знак оповещение осторожно предупреждение треугольный|warning;caution|주의;경고
въезд запрещен;вход въезд запрещен запрещено кирпич красный круг нет стоп|no entry;do entry fail forbidden no not pass prohibited traffic|진입 금지;교통 금지 들어오지 마시오 실패 진입 금지 표시
запрещено;вход входа зачеркнутый красный круг нельзя нет|prohibited;entry forbidden no not smoke|금지;들어오지 마시오 안됨 진입 금지 표시
для людей старше восемнадцати лет;18 лет запрет нельзя несовершеннолетним запрещено|no one under eighteen;18 age eighteen forbidden no not one prohibited restriction underage|성인용;18금 18세 18세 이하 금지 금지 나이제한 미성년자 안됨
радиация;знак опасность радиоактивность символ угроза|radioactive;sign|방사능;방사선 위험 주의 표시
стрелка вправо;восток вправо направление стрелка|right arrow;arrow cardinal direction east right|우향 화살표;길찾기 동쪽 오른쪽 화살표 화살표
против часовой стрелки;горизонтальные кнопка обновить обновление против стрелки часовой|counterclockwise arrows button;again anticlockwise arrow arrows button counterclockwise deja refresh rewindershins vu|반시계 방향 화살표;데자부 되감기 반대방향 반시계 방향 반시계 방향 화살표 버튼 화살표
стрелка «верх»;вверх верх наверх стрелка топ|top arrow;arrow homie top up|맨 위 화살표;상단 위로 화살표 위쪽 화살표 위쪽으로 화살표
инь-ян;вера инь инь-янь религия символ тао таоизм ян янь|yin yang;difficult lives religion tao taoist total yang yin yinyang|음양;도교 둘다 모두 아닌 삶 양 어려운 음 종교
пацифик;значок мир пацифизм символ|peace symbol;healing peace peaceful symbol|평화 기호;평화 평화 상징 평화로운 힐링
повтор;горизонтальные замкнутые по повторить стрелке стрелки часовой|repeat button;arrow button clockwise repeat|전곡 반복 재생;꼬리를 무는 화살표 반복 반복 버튼 시계방향 화살표
видеозапись;видео видеокамера дубль запись камера кино кинокамера телевидение фильм|cinema;camera film movie|영화;극장 시네마 영화관
знак умножения;знак отмена отмены умножение умножения х|multiply;cancel multiplication sign x ×|곱하기;x 곱셈 곱셈기호 엑스 취소
знак сложения;добавить знак плюс прибавить сложение сложения|plus;+|더하기;더하기 표시 두꺼운 더하기 표시 수학 플러스
знак вычитания;вычесть вычитание вычитания знак минус отнять|minus;- heavy math sign −|빼기;마이너스 빼기 표시 수학 진한 빼기 표시
знак деления;деление деления делить знак разделить|divide;division heavy math sign ÷|나누기;나누기 표시 수학 진한 나누기 표시
бесконечность;знак бесконечности навсегда постоянно|infinity;forever unbounded universal|무한;뫼비우스 영원
два восклицательных знака;восклицание восклицательные восклицательный восклицательных два знак знака знаки пунктуация|double exclamation mark;! !! bangbang double exclamation mark punctuation|두 개의 느낌표;느낌표 문장 부호 뱅뱅 부호
восклицательный и вопросительный знаки;вопрос вопросительный восклицание восклицательный знак знаки и пунктуация|exclamation question mark;! !? ? exclamation interrobang mark punctuation question|느낌표와 물음표;느낌표 문장 부호 물음표 부호 인테러뱅 질문
красный вопросительный знак;вопрос вопроса вопросительный знак красный пунктуация|red question mark;? mark punctuation question red|빨간색 물음표;? 문장 부호 물음 물음표 의문 질문
красный восклицательный знак;восклицание восклицательный знак знак красный пунктуация|red exclamation mark;! exclamation mark punctuation red|빨간색 느낌표;느낌표 문장 부포 부호
жирный знак доллара;валюта деньги доллар сша|heavy dollar sign;billion cash charge currency dollar heavy million money pay sign|미국 달러;달러화 돈 미국 돈 미국 화폐 백만장자 불 지불 진한 달러 표시 화폐
утилизация;мусор мусорный отходы переработка переработка отходов|recycling symbol;recycle recycling symbol|재활용 표시;재활용
красное кольцо;большое кольцо большой круг кольцо красное красный круг круг синий круг|hollow red circle;circle heavy hollow large o red|빨간색 정답 동그라미;ㅇ 동그라미 원 크고 진한 동그라미
белая галочка;белая галочка готово знак проверено проверка сделано|check mark button;button check checked checkmark complete completed done fixed mark tick ✓|체크 표시 버튼;완료됨 체크 체크 표시 틱 확인함
галочка;галка готово знак значок отметка отмечено помечено черная галочка черный|check mark;check checked checkmark done heavy mark tick ✓|체크 표시;진한 체크 표시 진한 체크표시 체크 체크표시 했음 확인함
крестик;закрытие значок отмена умножение|cross mark;cancel cross mark multiplication multiply x ×|엑스 표시;x 곱셈 곱하기 엑스 엑스표
значок «круто»;здорово значок кнопка круто|cool button;button cool|쿨;cool 버튼 쿨 신호
значок «бесплатно»;бесплатно значок кнопка|free button;button free|프리;버튼 자유 자유 신호 프리 신호
значок «новинка»;значок значок "новинка" новинка новое новый|new button;button new|뉴;new 뉴 버튼 뉴 신호 새로운 새로운 소식 새로운 신호 새롭다
значок «ок»;значок значок «ок» ок окей о’кей хорошо|ok button;button ok okay|오케이;ok 네 버튼 예 오케이 신호 좋다 좋아
значок sos;sos значок sos помогите помощь сос спасите|sos button;button help sos|에스오에스;sos 구조 구조 신호 버튼 에스오에스 신호
значок «обновление»;вверх значок значок "обновление" обновление|up! button;button mark up up!|위로 버튼;up 버튼 업 업! 위쪽으로
красный круг;геометрия красный круг фигура шар|red circle;circle geometric red|빨간 원;기하학 무늬 레드 서클 빨간색 빨강 원 큰 빨간 원
зеленый круг;геометрия зеленый круг фигура шар|green circle;circle green|녹색 원;녹색 동그라미 원
голубой круг;геометрия голубой круг синий фигура шар|blue circle;blue circle geometric|파란 원;기하학 무늬 블루 블루 서클 원 큰 파란 원 파란색 파랑
клетчатый флаг;в гонка гонки клетку клетчатый финиш флаг черно-белый|chequered flag;checkered chequered finish flag flags game race racing sport win|격자 무늬 깃발;격자 무늬 결승선 깃발 경기 깃발 레이싱 스포츠 체크 무늬 체크 무늬 깃발
треугольный флаг;красный треугольный флаг флажок|triangular flag;construction flag golf post triangular|세모 깃발;골프 공사 깃발 우체국 위치 표시 위치 표시 깃발
черный флаг;реет флаг черный|black flag;black flag waving|펄럭이는 검은색 깃발;검은색 깃발 깃발 펄릭이는 플래그
белый флаг;белый капитуляция плен реет сдавайся сдаваться сдаюсь флаг|white flag;flag waving white|펄럭이는 흰색 깃발;깃발 펄럭이는 플래그 항복 흰색 깃발
`;
