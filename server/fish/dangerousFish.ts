/*
 * Judges a fish by its scientific name alone, against sets of genera and species in small letters.
 * One function gives the warning for puffers and protected fish, the other tells whether the genus
 * stings. Each brings the name into the form of the sets first, so capitals and extra spaces make
 * no difference. A genus in a set covers all of its species, while the species of the protected
 * list match only by both words.
 */
import { pufferWarning } from '../../src/shared/fishWarnings'

/** Genera of the family Tetraodontidae. Filefishes such as 马面鲀 aren't among them. */
const puffers = words(`
  Takifugu Fugu Lagocephalus Gastrophysus Sphoeroides Torquigener Amblyrhynchotes Arothron Canthigaster Chelonodon
  Chelonodontops Dichotomyctere Tetraodon Leiodon Pao Monotrete Carinotetraodon Auriglobus Xenopterus Colomesus
  Contusus Ephippion Feroxodon Guentheridia Javichthys Liosaccus Marilyna Omegophora Pelagocephalus Polyspina
  Reicheltia Tetractenos Tylerius`)

/** Of China's list of protected wild animals: genera that stand there whole, and single species. */
const protectedGenera = words(`
  Acipenser Huso Psephurus Sinocyclocheilus Percocypris Brachymystax Hucho Parahucho Hippocampus Branchiostoma`)
/**
 * Entries are split at commas, with the line breaks after them, so each keeps the single space
 * between genus and species that the lookup builds. Some species stand here under two spellings,
 * such as Procypris merus and Procypris mera.
 */
const protectedSpecies = new Set(
  `Anguilla marmorata, Tenualosa reevesii, Macrura reevesii, Myxocyprinus asiaticus, Tanichthys albonubes,
  Gobiocypris rarus, Luciobrama macrocephalus, Anabarilius polylepis, Anabarilius transmontanus,
  Coreius septentrionalis, Coreius guichenoti, Rhinogobio nasutus, Rhinogobio ventralis, Gobiobotia homalopteroidea,
  Luciocyprinus langsoni, Onychostoma angustistomata, Onychostoma macrolepis, Chuanchia labiosa,
  Platypharodon extremus, Schizothorax chongi, Schizothorax macropogon, Schizothorax davidi, Schizothorax waltoni,
  Schizothorax biddulphi, Schizothorax taliensis, Aspiorhynchus laticeps, Gymnodiptychus pachycheilus,
  Diptychus maculatus, Oxygymnocypris stewartii, Cyprinus pellegrini, Cyprinus micristius, Cyprinus fuxianensis,
  Procypris rabaudi, Procypris merus, Procypris mera, Hypophthalmichthys harmandi, Leptobotia rubrilabris,
  Leptobotia flavolineata, Leptobotia elongata, Triplophysa siluroides, Hemibagrus guttatus, Silurus mento,
  Liobagrus kingi, Euchiloglanis davidi, Glyptosternon maculatum, Glyptosternum maculatum, Bagarius bagarius,
  Bagarius rutilus, Bagarius yarrelli, Salvelinus malma, Oncorhynchus masou, Stenodus leucichthys, Thymallus arcticus,
  Thymallus tugarinae, Thymallus yaluensis, Trachidermus fasciatus, Bahaba taipingensis, Cheilinus undulatus,
  Cetorhinus maximus, Carcharodon carcharias, Rhincodon typus`
    .toLowerCase()
    .split(/,\s+/),
)

/** Genera with venom in their spines or their bite. */
const stinging = words(`
  Plotosus Arius Hemitrygon Dasyatis Bathytoshia Neotrygon Telatrygon Brevitrygon Maculabatis Himantura Pateobatis
  Taeniura Taeniurops Urolophus Aetobatus Myliobatis Inimicus Minous Synanceia Erosa Pterois Dendrochirus Scorpaenopsis
  Scatophagus Acanthurus Clarias Hapalochlaena`)

export const stings = (scientificName: string) =>
  stinging.has(scientificName.trim().toLowerCase().split(/\s+/)[0]!)

/** For a fish that the app has no page of, but that nobody may take home by mistake. */
export function warningOf(scientificName: string): string | undefined {
  // Words after the second are ignored. A genus without a species can match only the sets of
  // genera.
  const [genus = '', species] = scientificName.trim().toLowerCase().split(/\s+/)
  if (puffers.has(genus)) return `照片上可能是河鲀。${pufferWarning}`
  // Anguilla marmorata is found as a pair, whereas Anguilla japonica is in neither set and gets no
  // warning.
  if (protectedGenera.has(genus) || protectedSpecies.has(`${genus} ${species}`))
    return '照片上可能是国家重点保护的鱼，请立即放流'
  return undefined
}

/**
 * Has to stay a function declaration, since the sets above call it while the module loads. Without
 * the trim, the line break that opens each list would put an empty word into the set, and an empty
 * name would then count as a puffer.
 */
function words(text: string) {
  return new Set(text.toLowerCase().trim().split(/\s+/))
}
