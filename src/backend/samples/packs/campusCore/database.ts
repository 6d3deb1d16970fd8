/*
 * Generates the campus data from a fixed seed: instructors, courses and students first, then the
 * enrollments that link students to courses. Course rows carry their department, level and mode
 * objects, from which an enrollment derives demand, study hours and score. All the makers draw
 * from one shared generator, so adding, removing or reordering a draw changes the values drawn
 * after it.
 */
import { createDaySampler } from '@/backend/samples/kit/days'
import { US_STATES_GEO } from '@/backend/samples/kit/hubs'
import { byWeight, type Prng, pickInTurn, round2, weighBy, weighted } from '@/backend/samples/kit/prng'
import { makeRows, seedFrom, tableOf } from '@/backend/samples/kit/rows'
import { HEALTH_FIRST_NAMES, HEALTH_LAST_NAMES } from '@/backend/samples/packs/people'
import { clamp } from '@/shared/clamp'
import { CAMPUS_DEPARTMENTS } from './departments'
import { SCHEMA } from './schema'

/**
 * Ranks change after each block of eight ids: 1 to 8 are professors, 9 to 16 associates. Each
 * department so gets two instructors of each rank.
 */
const RANKS = ['Professor', 'Associate Prof', 'Assistant Prof', 'Lecturer']

/** Dealt to the departments in turn, eight to each. */
const makeInstructors = (rng: Prng) =>
  makeRows(64, (id) => ({
    InstructorID: id,
    DepartmentID: pickInTurn(CAMPUS_DEPARTMENTS, id - 1).DepartmentID,
    InstructorName: `Prof. ${pickInTurn(HEALTH_FIRST_NAMES, 3 * id + 2)} ${pickInTurn(HEALTH_LAST_NAMES, 5 * id + 1)}`,
    AcademicRank: pickInTurn(RANKS, Math.floor((id - 1) / CAMPUS_DEPARTMENTS.length)),
    RatingAvg: rng.float(3.8, 4.95, 2),
  }))

/** Hours of study are the least, the likeliest and the most. */
const courseLevels = tableOf(
  ['label', 'number', 'credits', 'feeScale', 'weight', 'hours'],
  [
    ['Intro 100', 100, 3, 0.85, 26, [10, 29, 54]],
    ['Intermediate 200', 200, 3, 1, 30, [10, 29, 54]],
    ['Advanced 300', 300, 4, 1.18, 24, [18, 38, 62]],
    ['Graduate 500', 500, 4, 1.42, 20, [22, 44, 68]],
  ],
)

/**
 * Order matters: the first three courses of a department take these modes by position, which gives
 * each department all three.
 */
const DELIVERY_MODES = tableOf(
  ['name', 'weight', 'feeScale', 'appeal', 'extraHours'],
  [
    ['Online', 46, 0.92, 1.35, -1.5],
    ['Hybrid', 32, 1, 1.05, 3.2],
    ['In-Person', 22, 1.08, 0.82, 2.4],
  ],
)
const MODES_BY_SHARE = byWeight(DELIVERY_MODES)

/**
 * Ids run on across departments: department 3 at index 4 gets 12 * 2 + 4 + 1 = 29. This needs
 * equally long topic lists, or ids would collide or leave gaps. Adding multiples of 8 to
 * DepartmentID picks an instructor of the same department.
 */
const makeCourses = (rng: Prng) =>
  CAMPUS_DEPARTMENTS.flatMap((department) =>
    department.topics.map((title, index) => {
      const { DepartmentID, DepartmentCode, baseTuition, topics } = department
      const level = pickInTurn(courseLevels, index)
      // The generator is used from the fourth course on; the first three make no draw here.
      const mode = DELIVERY_MODES[index] ?? rng.pickWeighted(MODES_BY_SHARE)
      return {
        CourseID: topics.length * (DepartmentID - 1) + index + 1,
        DepartmentID,
        InstructorID: DepartmentID + 8 * (index % 8),
        CourseCode: `${DepartmentCode}-${level.number + 10 + 5 * index}`,
        CourseTitle: title,
        DeliveryMode: mode.name,
        CourseLevel: level.label,
        Credits: level.credits,
        TuitionFee: round2(baseTuition * level.feeScale * mode.feeScale),
        department,
        level,
        mode,
      }
    }),
  )

const SEGMENTS = weighted({ Undergraduate: 46, Graduate: 28, 'Continuing Ed': 16, Certificate: 10 })
const AID_TIERS = weighted({ 'Partial Aid': 42, 'Self-Pay': 35, 'Full Aid': 23 })
/**
 * Keys must cover the names in SEGMENTS, since each student's segment is looked up here. A
 * graduate pays 2300 for a 2000 course.
 */
const TUITION_BY_SEGMENT = { Undergraduate: 1, Graduate: 1.15, 'Continuing Ed': 1, Certificate: 0.88 }

const makeStudents = (rng: Prng) =>
  makeRows(760, (id) => ({
    StudentID: id,
    StudentCode: `STU-${20_000 + id}`,
    StudentSegment: rng.pickWeighted(SEGMENTS),
    FinancialAidTier: rng.pickWeighted(AID_TIERS),
    State: pickInTurn(US_STATES_GEO, 3 * id).state,
    EnrollYear: rng.int(2023, 2026),
  }))

const drawActivityDate = createDaySampler({
  weekdayWeights: [0.85, 1.18, 1.24, 1.2, 1.15, 0.96, 0.72],
  monthlyWeights: [1.28, 1.32, 1.24, 1.35, 1.05, 0.68, 0.62, 0.85, 1.44, 1.48, 1.38, 1.12],
  growthBias: 0.32,
  peakDates: {
    '2025-04-28': 2.2,
    '2025-10-15': 2.3,
    '2026-03-11': 2.1,
    '2026-04-27': 2.4,
    '2026-10-14': 2.5,
    '2026-11-18': 2.2,
  },
})

/**
 * August still counts as Summer and September starts Fall, so 2026-08-31 gives "Summer 2026".
 */
const isoDateToAcademicTerm = (day: string) => {
  const month = Number(day.slice(5, 7))
  return `${month <= 5 ? 'Spring' : month <= 8 ? 'Summer' : 'Fall'} ${day.slice(0, 4)}`
}

/**
 * The tests run in order, and a low score that escapes the first goes on to the others. A score of
 * 55 before the cutoff ends as Dropped in about 70% of cases: 0.68 + 0.32 * 0.06. Dates compare
 * correctly as strings because they are ISO.
 */
const drawCompletion = (rng: Prng, score: number, day: string) => {
  if (score < 62 && rng.chance(0.68)) return 'Dropped'
  if (day >= '2026-10-15' && rng.chance(0.45)) return 'In Progress'
  return rng.chance(0.06) ? 'Dropped' : 'Completed'
}

const makeEnrollments = (
  rng: Prng,
  courses: ReturnType<typeof makeCourses>,
  students: ReturnType<typeof makeStudents>,
) => {
  // An online Intro course in Computer Science weighs 23 * 1.35 * 26 = 807.3.
  const coursesByDemand = weighBy(
    courses,
    ({ department, level, mode }) => department.weight * mode.appeal * level.weight,
  )
  // The first 96 rows take the courses in order, so no course is left without an enrollment; the
  // other 2952 follow demand.
  return makeRows(3048, (id) => {
    const { CourseID, TuitionFee, department, level, mode } =
      courses[id - 1] ?? rng.pickWeighted(coursesByDemand)
    const { StudentID, StudentSegment } = rng.pick(students)
    const day = drawActivityDate(rng)
    const [least, likeliest, most] = level.hours
    const hours = round2(rng.triangular(least, likeliest, most) + mode.extraHours)
    // A department score of 82 is neutral. An undergraduate with 30 hours in Computer Science
    // expects 54 + 20.4 + 1.2 = 75.6, before noise of up to 7.5 either way.
    const expected =
      54 + hours * 0.68 + (department.baseScore - 82) * 0.6 + (StudentSegment === 'Graduate' ? 2.5 : 0)
    const score = round2(clamp(expected + rng.float(-7.5, 7.5, 1), 46, 99.5))
    // SubmissionsCount draws before CompletionStatus, so swapping these properties would change
    // the generated data.
    return {
      EnrollmentID: id,
      StudentID,
      CourseID,
      Term: isoDateToAcademicTerm(day),
      ActivityDate: day,
      StudyHours: hours,
      SubmissionsCount: Math.round(hours * 0.45 + rng.int(1, 6)),
      FinalScore: score,
      CompletionStatus: drawCompletion(rng, score, day),
      TuitionAmount: round2(TuitionFee * TUITION_BY_SEGMENT[StudentSegment]),
    }
  })
}

export const seedCampusCoreDatabase = seedFrom({ seed: 'campuscore-learning-v1', schema: SCHEMA }, (rng) => {
  const instructors = makeInstructors(rng)
  const courses = makeCourses(rng)
  const students = makeStudents(rng)
  return {
    Departments: CAMPUS_DEPARTMENTS,
    Instructors: instructors,
    Courses: courses,
    Students: students,
    Enrollments: makeEnrollments(rng, courses, students),
  }
})
