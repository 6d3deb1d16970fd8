/** Shows every item of a category. */
export const LIBRARY_GROUP_FILTER_ALL = '__all__'

/** Shows the items in none of the user's groups; also the id of their section. */
export const LIBRARY_GROUP_FILTER_UNGROUPED = '__ungrouped__'
