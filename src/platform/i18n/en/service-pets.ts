/** What the service answers when something can't be done with pets. */
export default {
  "У вас нет питомца": "You have no pet",
  "Завести питомца можно только себе": "You can only adopt a pet for yourself",
  "Таких питомцев не бывает": "There are no such pets",
  "Питомца можно погладить или покормить": "A pet can be petted or fed",
  "Такого питомца нет": "There is no such pet",
  "Сегодня вы уже ухаживали за этим питомцем": "You've already cared for this pet today",
  "Отправить домой можно только своего питомца": "You can only send your own pet home",
  "Сюда питомца не позвать": "Pets can't be called here",
  "Мест для питомцев нет": "No room for pets",
  "Имя питомца — от 1 до 40 символов": "A pet's name has 1 to 40 characters",
  "Такого пола у этого питомца не бывает": "This pet has no such sex",
  "Такого окраса у этого питомца не бывает": "This pet has no such coat",
  "Такого украшения у этого питомца нет": "This pet has no such accessory",
};
